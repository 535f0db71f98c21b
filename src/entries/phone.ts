// These two stay first: the modules below decide at load which host they are in.
import './phone-boot';
import './log';
import { installChatKit } from '../chatkit';
import { installChrome } from '../chrome/install';
import { show } from '../chrome/nav';
import { installAccount } from '../companion/account/install';
import { installCalls } from '../companion/calls/install';
import { installDeveloper } from '../companion/developer';
import { installFrame } from '../companion/frame';
import { installGameLink } from '../companion/game-link/game-link';
import { link, startLink } from '../companion/link';
import { installNotifications } from '../companion/notifications/install';
import { installPictures } from '../companion/pictures/install';
import { providerInUse } from '../companion/provider/info';
import { installProvider } from '../companion/provider/install';
import { installReplica, startReplica } from '../companion/replica-host';
import { setWriting } from '../companion/substitutes/threads';
import { onSession } from '../companion/take-session';
import { tourHooks } from '../companion/tour';
import { installVoices } from '../companion/voices/install';
import { QB, SHIPPING } from '../core/build';
import { door } from '../core/door';
import { publish } from '../core/services';
import { startTimers } from '../core/timers';
import { installScreens } from '../screens/install';
import { screensApi } from '../screens/phone-api';
import { installAppearance } from '../screens/settings/appearance';
import { installSettings } from '../screens/settings/settings';
import { installTrouble } from '../screens/settings/trouble';
import { installTour } from '../screens/tour/install';

// What both hosts have
installChatKit();
publish('HalcyraHost', door);
installChrome();
installScreens();
// Appearance and settings take options here because the phone shares these screens with the game
// and differs in what it passes.
installAppearance({ iconPosition: false });
installSettings('phone');
// The link state is a function, so each call reads link.status() afresh. A plain string would
// freeze whatever was true at startup, before startLink has run.
installTrouble({
  link: { name: 'Game link', state: () => (link.status().game ? 'Connected' : 'Not connected') },
  provider: providerInUse,
});
installTour(tourHooks);

// The phone app's own. It reads nothing at the start: the game pushes every session to it.
door.session.bind(onSession);
installFrame();
if (!QB) installAccount();
// A shipping build skips this call, so code that runs in every build can't count on what it
// installs.
if (!SHIPPING) installDeveloper();
installReplica();
installGameLink();
installNotifications();
installPictures();
installProvider();
installCalls();
installVoices();
// The spread comes first, so the companion's setWriting wins if screensApi has a member of the
// same name.
publish('HalcyraPhone', { ...screensApi, setWriting });

// The hub is shown after the install calls above, which put its parts in place. The replica and
// timers start next and the link last, so a session pushed by the game finds its handler bound and
// the screens installed.
show('hub');
startReplica();
startTimers('phone');
startLink();
