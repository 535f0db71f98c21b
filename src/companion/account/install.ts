/** The account on the phone: it signs in by itself, and everything else it has from the game. */

import { askConfirm } from '../../chrome/dialogs/confirm';
import { back } from '../../chrome/nav';
import { route } from '../../chrome/screens';
import { log } from '../../core/log';
import { accountHost, gameReport } from '../../screens/account/host';
import { installAccountScreens } from '../../screens/account/install';
import { linkTierName } from '../../screens/account/rules/tiers';
import { keyEndsAt } from '../../screens/account/state/key';
import { patNewsSet } from '../../screens/account/state/news';
import { linkLeft } from '../../screens/account/state/sign-in';
import { link } from '../link';
import { notDone, sayNotDone } from '../outbox/not-done';
import { failureWords } from '../outbox/words';
import { providers, serviceOption } from '../provider/info';
import { askPrivacy, askStrikes, askUsage } from '../provider/key/service';
import { syncVoiceKey } from '../provider/key/vault';
import { copyTag } from '../provider/key-tags';
import { forgotKey, gameKey, linkKey, unlink } from '../provider/linking';
import { show } from '../provider/page/load';

const lastService = () => providers.lastKnown?.options.find(({ kind }) => kind === 'cloud');

/** Until the game has answered once, the phone's own copy of the key tells. */
function keySet(): boolean {
  return providers.lastKnown ? lastService()?.keySet === true : copyTag() !== '';
}

/** Ticked at once; the game's answer then settles it. */
function pickModel(model: string): void {
  const service = serviceOption();
  if (service) service.model = model;
  link.request('provider.model', { model }).then(show, show);
}

async function storeKey(key: string, slug: string): Promise<void> {
  const tier = linkTierName(slug);
  await linkKey(key, tier);
  log.info('link', 'Patreon linked from the phone', { tier });
}

function linkGameClosed(): boolean {
  if (link.status().game) return false;
  askConfirm({
    title: 'Open the game first',
    msg: 'Nimbla keeps your key in the game. Linking now would stop your old key and the game could not save the new one. Open the game, then link.',
    yes: 'OK',
    tone: 'primary',
    single: true,
  });
  return true;
}

/** A new link would end the key that the game works with, unless that ends anyway. */
async function phoneLinkCheck(go: () => void): Promise<void> {
  const { screen } = route;
  const { reached, keySet, dead } = await gameKey();
  if (!keySet || dead || keyEndsAt() > 0) {
    // The game may take seconds to answer, and by then the player may have gone elsewhere.
    if (route.screen !== screen) return;
    if (reached) return go();
    return void (linkGameClosed() || sayNotDone('Your game did not answer. Try again.'));
  }
  log.info('link', 'the game is already linked; the phone takes its key instead of linking again');
  void syncVoiceKey(true);
  linkLeft();
  patNewsSet('Your game is already linked, so this phone uses the same key. No need to link again.');
  if (route.screen === 'link') back();
}

export function installAccount(): void {
  accountHost.join({
    platform: () => 'phone',
    keySet,
    tier: () => lastService()?.tier ?? '',
    place() {
      const place = providers.lastKnown?.linkWait;
      return place?.waiting ? place : null;
    },
    usage: askUsage,
    privacy: askPrivacy,
    strikes: askStrikes,
    model() {
      const service = serviceOption();
      return service?.active ? { current: service.model } : null;
    },
    pickModel,
    pageOpened: show,
    storeKey,
    unlink: () => unlink().catch((failure) => notDone(failureWords(failure))),
  });
  gameReport.join({
    read: () => providers.lastKnown,
    reload: show,
    forgotKey,
    linkGameClosed,
    phoneLinkCheck,
  });
  installAccountScreens();
}
