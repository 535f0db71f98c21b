import { installChatKit } from '../chatkit';
import { installChrome } from '../chrome/install';
import { show } from '../chrome/nav';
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

// What both hosts have
installChatKit();
publish('HalcyraHost', door);
provideDoor();
installChrome();
installScreens();
installAppearance({ iconPosition: true });
installSettings('game');
installGameTrouble();
installTour(tourHooks);

// The game's own
installSession();
installCover();
installRestore();
installGamePhone();
installTown();
installPortraits();
installSocial();
installExchange();
installAutonomy();
installProvider();
installPhoneApp();
installAccount();
if (!SHIPPING) installDeveloper();
publish('HalcyraPhone', phoneApi);

show('hub');
layout();
readGame(() => {
  markReady();
  bootLua();
});
startTimers('game');
