/*
 * Starts the app on the game's page. The installers run first, one after another; then the hub is
 * shown and laid out, the read of the game begins, and the timers start last. Installers have to
 * come before the timers, because a timer row with no work registered by then is skipped for good.
 */
import { installChatKit } from '../chatkit';
import { installChrome } from '../chrome/install';
import { show } from '../chrome/nav';
import { guarded } from '../core/async';
import { SHIPPING } from '../core/build';
import { door } from '../core/door';
import { publish } from '../core/services';
import { startTimers } from '../core/timers';
import { installAccount } from '../game/account/install';
import { phoneApi } from '../game/api/phone-api';
import { installAutonomy } from '../game/autonomy/install';
import { installRestore } from '../game/backups/restore';
import { bootLua, installCover } from '../game/cover';
import { installDeveloper } from '../game/developer/install';
import { provideDoor } from '../game/door/install';
import { installExchange } from '../game/exchange/install';
import { installGamePhone } from '../game/gamephone/install';
import { markReady } from '../game/gamephone/lua/link';
import { layout } from '../game/gamephone/view/place';
import { installPhoneApp } from '../game/phone-app/phone-app';
import { installPortraits } from '../game/portraits/install';
import { installProvider } from '../game/provider/install';
import { tourHooks } from '../game/provider/tour';
import { installSession, readGame } from '../game/session/start';
import { installSocial } from '../game/social/install';
import { installTown } from '../game/town/install';
import { installGameTrouble } from '../game/trouble';
import { installScreens } from '../screens/install';
import { installAppearance } from '../screens/settings/appearance';
import { installSettings } from '../screens/settings/settings';
import { installTour } from '../screens/tour/install';

/** In this order. One that fails is logged, and the rest of the app starts all the same. */
const PARTS: Record<string, () => void> = {
  // What both hosts have
  'chat kit': installChatKit,
  door() {
    // Publishing marks the name, so `services` hands out the door itself instead of passing it
    // through `guardedModule`.
    publish('HalcyraHost', door);
    provideDoor();
  },
  chrome: installChrome,
  screens: installScreens,
  appearance: () => installAppearance({ iconPosition: true }),
  settings: () => installSettings('game'),
  'game trouble': installGameTrouble,
  tour: () => installTour(tourHooks),

  // The game's own
  session: installSession,
  cover: installCover,
  restore: installRestore,
  'game phone': installGamePhone,
  town: installTown,
  portraits: installPortraits,
  social: installSocial,
  exchange: installExchange,
  autonomy: installAutonomy,
  provider: installProvider,
  'phone app': installPhoneApp,
  account: installAccount,
  // With SHIPPING set, this part does nothing.
  developer: () => !SHIPPING && installDeveloper(),
  'phone API': () => publish('HalcyraPhone', phoneApi),
};

// None of the names looks like an integer, so Object.entries keeps them in the order written
// above.
for (const [name, install] of Object.entries(PARTS)) guarded('start', `the start of the ${name}`, install);
show('hub');
layout();
// Nothing here waits for the callback: the timers below start whether or not it has run.
readGame(() => {
  markReady();
  bootLua();
});
// Rows whose `first` is 0, such as "game phone poll", run inside this call; the others wait for
// their first delay or one period. Rows for "real game" and "developer" also need IN_GAME.
startTimers('game');
