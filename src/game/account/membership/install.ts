/*
 * Connects the membership's parts to the rest of the game. It joins functions to the ports that
 * the account screens, the provider code and the navigation use, then registers the start-up and
 * timed jobs. installMembership is the way in and joins the ports before it installs the screens.
 * The only state kept here is the last model list, which comes in through the provider's port and
 * goes out through the screens' port.
 */
import { cloudCfg, cloudPickable } from '../../../ai/providers/cloud';
import { serviceKey } from '../../../chrome/nav/ports';
import { route, type ScreenName } from '../../../chrome/screens';
import { publish } from '../../../core/services';
import { sharedCfg } from '../../../core/settings';
import { onTimer } from '../../../core/timers';
import { accountHost, keyKeeper } from '../../../screens/account/host';
import { installAccountScreens } from '../../../screens/account/install';
import { patTierFit } from '../../../screens/account/rules/tiers';
import { keyState } from '../../../screens/account/state/key';
import { patNewsNow } from '../../../screens/account/state/news';
import { drawLinkRows, inSight } from '../../../screens/account/state/redraw';
import { linkResume, signIn } from '../../../screens/account/state/sign-in';
import { accessOff, strikesRefresh } from '../../../screens/account/state/strikes';
import { bootGoing } from '../../boot-steps';
import { account } from '../../provider/account';
import { setCloudModel } from '../../provider/cloud/model';
import { waitingPlace } from '../../provider/rules';
import { hbDown, hbHold, hbKick, installHeartbeat } from '../heartbeat';
import { keyLog, privKey, sameKey } from '../saved-key';
import { strikesApi, usageApi } from './asks';
import { drawBanners, keyBannerView } from './banners';
import { clearUnasked } from './local-clear';
import { privacyRun } from './privacy';
import { linkQr } from './qr';
import { relinkTry } from './rejoin';
import { rejoin } from './state';
import { keyChanged, keyStored, linkStore, unlinkPatreon } from './store';
import { lwEnter, lwPoll, lwSchedule } from './waitlist';
import {
  askWhyTurnedOff,
  bootNimblaWhenRead,
  keyRefused,
  keyWatch,
  keyWhy,
  recheckLater,
  testKey,
  whenSettingsRead,
} from './watch';

const CHAT_SCREENS: ScreenName[] = ['halcyra', 'thread', 'list'];

/** The models that the service last listed, and for which key. */
const patKeyModels = { key: '', list: [] as string[] };

function answerTheScreens(): void {
  accountHost.join({
    platform: () => 'game',
    keySet: () => privKey() !== '',
    tier: () => sharedCfg().cloud?.tier ?? '',
    // Gives null for anyone not in line. The banners, the heartbeat condition and keyChanged test
    // for that, so a place object that merely says it is not waiting must not get through.
    place() {
      const place = waitingPlace(sharedCfg());
      return place.waiting ? place : null;
    },
    usage: usageApi,
    privacy: privacyRun,
    strikes: strikesApi,
    // The list counts only for the key it was fetched with. After a change of key, listed is
    // undefined until the service has listed models for the new one.
    model: () => ({
      current: cloudCfg(sharedCfg()).model,
      listed: patKeyModels.key === privKey() ? patKeyModels.list : undefined,
    }),
    pickModel: setCloudModel,
    // Safe to call on each opening: lwPoll asks nothing without a saved place or within a minute
    // of the last ask.
    pageOpened: () => void lwPoll('screen'),
    storeKey: async (key, slug) => linkStore(key, slug, 'link'),
    unlink: async () => unlinkPatreon(),
  });
  keyKeeper.join({
    hbDown,
    hbHold,
    hbKick,
    sameKey,
    testKey,
    recheckLater,
    noteDeath: (reason) => keyLog('key_dead', { reason }),
    askWhyTurnedOff,
    relinkTry,
    // Hands out the live object, not a copy, so that the screens see rlBusy and rlDone as they
    // change.
    rejoin: () => rejoin,
    bootChecking: () => bootGoing('nimblaai'),
    enterLine(token, answer) {
      lwEnter(token, answer);
      return true;
    },
    // The place in line is planned again even when the key is the same, because the restored
    // settings may hold a different place.
    settingsRestored(keyUnchanged) {
      if (!keyUnchanged) keyChanged('restore');
      lwSchedule();
      drawLinkRows();
    },
    drawBanners,
    drawQr: linkQr,
  });
}

function answerTheProvider(): void {
  account.join({
    hbKick,
    // True during the random wait after an outage. With a hold of 12 s and the service back for 5
    // s, hbHold gives 7000 and this is true; from 12 s on it is false.
    hbHolding: () => hbHold() > 0,
    hbDown,
    drawLinkRows,
    // Key and list are replaced together, so the list can never be matched with a key it was not
    // fetched for.
    patSeenModels: (key, models) => void Object.assign(patKeyModels, { key, list: cloudPickable(models) }),
    patTierFit,
    keyStored,
    keyState: () => ({
      keyDead: keyState.keyDead,
      keyReason: keyState.kdReason,
      keyMsg: keyState.kdMsg,
      news: patNewsNow(),
    }),
    banners: () => ({ strikesOff: accessOff(), keyBanner: keyBannerView() }),
  });
}

/**
 * Runs when the heartbeat's state changes. Once the service is up, the waitlist ask is planned
 * anew, since the earlier plan may have been stretched for the outage; lwSchedule still adds the
 * hold.
 */
function heartbeatChanged(up: boolean): void {
  drawLinkRows();
  if (!up) return;
  linkResume();
  lwSchedule();
}

/**
 * The other edition's API is assigned to this object's type in accountApi, so a member added here
 * is needed there too.
 */
export const membershipApi = {
  usage: usageApi,
  privacy: privacyRun,
  // The game takes the answer too, since the phone's banner follows what the game knows.
  strikes: strikesRefresh,
  providerUnlink: unlinkPatreon,
};

export function installMembership(): void {
  answerTheScreens();
  answerTheProvider();
  installAccountScreens();
  installHeartbeat({
    // Keeps the heartbeat going with the panel closed or another provider chosen, while a sign-in
    // or a place in line still depends on the service.
    wantsIt: () => inSight('patreon', 'link') || signIn.session !== null || accountHost.place() !== null,
    changed: heartbeatChanged,
  });
  serviceKey.join({ keyWatch: (opening) => void (CHAT_SCREENS.includes(opening) && keyWatch()) });
  publish('HalcyraKeyWhy', keyWhy);
  publish('HalcyraKeyRefused', keyRefused);
  onTimer('start-up key check', bootNimblaWhenRead);
  // The place in line is in the settings: before they are read, lwPoll could find none and return
  // without planning anything.
  onTimer('first waitlist ask', () => whenSettingsRead().then(() => lwPoll('start')));
  onTimer('missing key note', drawLinkRows);
  onTimer('key watch', keyWatch);
  onTimer('owed clear', clearUnasked);
  onTimer('limits countdown', drawLinkRows, () => route.screen === 'patreon');
}
