/** Every way in which a membership's key enters or leaves the settings. */
import { cloudPatch } from '../../../ai/providers/cloud';
import { door } from '../../../core/door';
import { log } from '../../../core/log';
import { sharedCfg } from '../../../core/settings';
import { LINK_TIERS, linkTierName, patTierFit } from '../../../screens/account/rules/tiers';
import { dropFetched } from '../../../screens/account/state/fetched';
import { patNewsSet } from '../../../screens/account/state/news';
import { privacyInSight, privRefresh } from '../../../screens/account/state/privacy';
import { useCloud } from '../../provider/choice';
import { forgetKey, keyLog, privKey } from '../saved-key';
import { announceSeat } from './banners';
import { judgeAfresh, waitlistPoller } from './state';

/** What the player is told of a key that came while nobody was waiting for it. */
const NEWS = {
  relink: 'Your key stopped working, so Nimbla renewed it for you. Nothing to do.',
  waitlist: 'A seat opened and you are in. Nimbla AI is linked and ready to use.',
};

export function linkStore(key: string, slug: string, how: 'link' | keyof typeof NEWS): void {
  keyLog('linked', { how, replaced: privKey() !== '' }, { hadKey: true });
  const cloud = { ...sharedCfg().cloud, key, tier: linkTierName(slug) };
  // A tier that we do not know may well have the saved model.
  door.cfg.update({
    ...cloudPatch(sharedCfg(), LINK_TIERS.has(slug) ? patTierFit(cloud) : cloud),
    linkWait: null,
  });
  waitlistPoller.stop();
  // A renewed key waits for a player who has gone over to a provider of their own.
  if (how !== 'relink') useCloud();
  log.info('link', 'Patreon linked', { tier: cloud.tier });
  judgeAfresh();
  dropFetched();
  if (how === 'link') return;
  if (how === 'waitlist') announceSeat();
  if (privacyInSight()) void privRefresh(true);
  patNewsSet(NEWS[how]);
}

/** The phone's key is in the settings already. */
export function keyCameFromPhone({
  replaced,
  changed,
  hadPlace,
}: Record<'replaced' | 'changed' | 'hadPlace', boolean>): void {
  keyLog('key_stored', { replaced }, { hadKey: true });
  if (hadPlace) waitlistPoller.stop();
  judgeAfresh();
  if (changed) dropFetched();
}

export function unlinkPatreon(): { ok: true } {
  void forgetKey('unlink_pressed', { hadKey: privKey() !== '' }, { linkWait: null });
  waitlistPoller.stop();
  judgeAfresh();
  dropFetched();
  log.info('link', 'Patreon unlinked by the player');
  return { ok: true };
}
