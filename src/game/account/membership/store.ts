/** Every way in which a membership's key enters or leaves the settings. */
import { clearLimit } from '../../../ai/failures/limits';
import { cloudPatch } from '../../../ai/providers/cloud';
import { door } from '../../../core/door';
import { log } from '../../../core/log';
import { sharedCfg } from '../../../core/settings';
import { accountHost } from '../../../screens/account/host';
import { LINK_TIERS, linkTierName, patTierFit } from '../../../screens/account/rules/tiers';
import { accountStartsOver } from '../../../screens/account/state/start-over';
import { useCloud } from '../../provider/choice';
import { forgetKey, keyLog, privKey } from '../saved-key';
import { announceSeat } from './banners';
import { rejoin, waitlistPoller } from './state';
import { askStrikesAgain } from './watch';

/** How a key is linked, and the other ways in which it changes. */
type Linked = 'link' | 'relink' | 'waitlist';
type Cause = Linked | 'store' | 'restore' | 'unlink' | 'delete';

/** What the player is told of a key that came while nobody was waiting for it. */
const NEWS: Partial<Record<Cause, string>> = {
  relink: 'Your key stopped working, so Nimbla renewed it for you. Nothing to do.',
  waitlist: 'A seat opened and you are in. Nimbla AI is linked and ready to use.',
};

/** Whoever has changed the key in the settings calls this. The new one may be won back if it dies. */
export function keyChanged(cause: Cause): void {
  if (!accountHost.place()) waitlistPoller.stop();
  Object.assign(rejoin, { rlDone: false, rlTries: 0 });
  askStrikesAgain();
  clearLimit();
  accountStartsOver(NEWS[cause]);
}

export function linkStore(key: string, slug: string, how: Linked): void {
  keyLog('linked', { how, replaced: privKey() !== '' }, { hadKey: true });
  const cloud = { ...sharedCfg().cloud, key, tier: linkTierName(slug) };
  // A tier that we do not know may well have the saved model.
  door.cfg.update({
    ...cloudPatch(sharedCfg(), LINK_TIERS.has(slug) ? patTierFit(cloud) : cloud),
    linkWait: null,
  });
  // A renewed key waits for a player who has gone over to a provider of their own.
  if (how !== 'relink') useCloud();
  log.info('link', 'Patreon linked', { tier: cloud.tier });
  if (how === 'waitlist') announceSeat();
  keyChanged(how);
}

export function keyStored({ replaced }: { replaced: boolean }): void {
  keyLog('key_stored', { replaced }, { hadKey: true });
  keyChanged('store');
}

export function unlinkPatreon(): { ok: true } {
  void forgetKey('unlink_pressed', { hadKey: privKey() !== '' }, { linkWait: null });
  log.info('link', 'Patreon unlinked by the player');
  keyChanged('unlink');
  return { ok: true };
}
