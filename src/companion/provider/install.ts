/*
 * Ties the provider page and the phone's key copy to the link, to the settings screen and to
 * snapshots, then publishes their functions for the rest of the app. A game that comes online
 * reloads the page and settles an open choice; a link that ends drops the record and the key copy.
 * Snapshots drive the rest: a new fingerprint may sync the key, and a changed account state may
 * read the providers again.
 */
import { route, type ScreenName } from '../../chrome/screens';
import { settingsShown } from '../../core/lifecycle';
import { publish } from '../../core/services';
import { link } from '../link';
import { linkEnded } from '../link/ended';
import { type Applying, snapshotTaken } from '../replica/steps';
import { forgetInfo, providers, readInfo, serviceOption } from './info';
import { askPrivacy, askStrikes, askUsage } from './key/service';
import { clearVoiceKey, syncFresh, syncVoiceKey, takeKeyTag } from './key/vault';
import { forgotKey, gameKey, linkKey, unlink } from './linking';
import { settleChoice } from './page/changes';
import { load, show } from './page/load';
import { installPage, ownForm, previewProvider } from './page/page';
import { refreshUsage } from './page/usage-card';

const providerScreen = {
  ...{ show, gameKey, linkKey, unlink, forgotKey },
  ...ownForm,
  // These are functions because `providers.info` is replaced by each answer and is null before the
  // first, when the fallbacks apply.
  cloudKeySet: () => Boolean(serviceOption()?.keySet),
  edition: () => providers.info?.edition ?? '',
  tier: () => serviceOption()?.tier ?? '',
  linkWait: () => providers.info?.linkWait ?? null,
  keyDead: () => Boolean(providers.info?.keyDead),
  keyReason: () => providers.info?.keyReason ?? '',
  keyMsg: () => providers.info?.keyMsg ?? '',
  news: () => providers.info?.news ?? '',
};

declare module '../../core/services' {
  interface Services {
    HalcyraProviderScreen: typeof providerScreen;
    HalcyraProviderPreview: typeof previewProvider;
    HalcyraSyncVoiceKey(force?: boolean, fresh?: boolean): Promise<boolean>;
    HalcyraVoiceKeyTag: typeof takeKeyTag;
    HalcyraPrivacyRemote: typeof askPrivacy;
    HalcyraUsageRemote: typeof askUsage;
    HalcyraStrikesRemote: typeof askStrikes;
  }
}

const NAMING_IT: ScreenName[] = ['settings', 'provider', 'patreon'];

/**
 * Starts empty, which no JSON text equals, so the first snapshot counts as a change.
 */
let told = '';

/**
 * These screens name the provider in use, or how the account stands. No snapshot does, but only the maker's service
 * has a state there, and the status bar's lines change with the account.
 */
function followGame({ snapshot: { status } }: Applying): void {
  const before = told;
  // Text makes states from separate snapshots comparable. Without a status it is
  // `[false,null,null]`.
  told = JSON.stringify([
    Boolean(status?.cloud),
    status?.strikesOff,
    status?.keyBanner?.map(({ text }) => text),
  ]);
  // `told` has moved on whichever screen is open, so a change met elsewhere causes no read from
  // here later.
  if (before !== told && NAMING_IT.includes(route.screen)) void readInfo();
}

/** The provider page, and the phone's copy of the service's key. */
export function installProvider(): void {
  installPage();
  link.onStatus(({ game }) => game && load().then(settleChoice));
  settingsShown.on('ask the game for its providers', readInfo);
  linkEnded.on('forget the service key', () => {
    forgetInfo();
    void clearVoiceKey();
  });
  // Undefined means no news, but an empty fingerprint goes through: the game then has no key, and
  // the copy may have to go. Usage is refreshed whether or not a key arrived.
  snapshotTaken.on(
    'sync the service key',
    ({ newKeyTag }) => newKeyTag !== undefined && takeKeyTag(newKeyTag).then(refreshUsage),
  );
  snapshotTaken.on('follow the provider in use', followGame);

  publish('HalcyraProviderScreen', providerScreen);
  publish('HalcyraProviderPreview', previewProvider);
  // With `fresh` the game is asked again first; otherwise the record in hand decides.
  publish('HalcyraSyncVoiceKey', (force, fresh) => (fresh ? syncFresh(force) : syncVoiceKey(force)));
  publish('HalcyraVoiceKeyTag', takeKeyTag);
  publish('HalcyraPrivacyRemote', askPrivacy);
  publish('HalcyraUsageRemote', askUsage);
  publish('HalcyraStrikesRemote', askStrikes);
}
