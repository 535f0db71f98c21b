import { closeMenu, menuIsOpen } from '../chatkit/thread/menu/menu-slot';
import { askConfirm, confirmShowing, hideConfirm } from '../chrome/dialogs/confirm';
import { hidePicker, pickerShowing } from '../chrome/dialogs/picker';
import { back } from '../chrome/nav';
import { route } from '../chrome/screens';
import { tour } from '../chrome/tour';
import { view } from '../core/view';
import { bubbleIsOpen, closeBubble } from '../screens/spell/bubble';
import { youngShows } from './banners/young';
import { ringShows } from './calls/screen/ring';
import { appBridge, quietly } from './native';
import { closeCrop, cropShowing } from './pictures/picker';

type Outcome = 'closed' | 'back' | 'exit';

interface Layer {
  showing(): boolean;
  press?(): unknown;
  outcome: Outcome;
}

/** What can lie over the screens, the uppermost first. A press never reaches what the player cannot see. */
const LAYERS: readonly Layer[] = [
  { showing: cropShowing, press: closeCrop, outcome: 'closed' },
  // It rings on: declining hurts the caller, so it takes its own button.
  { showing: ringShows, outcome: 'closed' },
  { showing: () => tour.showing(), press: () => tour.back(), outcome: 'back' },
  { showing: confirmShowing, press: hideConfirm, outcome: 'closed' },
  { showing: pickerShowing, press: hidePicker, outcome: 'closed' },
  { showing: () => view.lockShown, outcome: 'exit' },
  { showing: youngShows, outcome: 'exit' },
  { showing: menuIsOpen, press: closeMenu, outcome: 'closed' },
  { showing: bubbleIsOpen, press: closeBubble, outcome: 'closed' },
];

/** The phone's hardware Back button. On "exit" the caller asks whether to leave the app. */
export function backPressed(): Outcome {
  const layer = LAYERS.find(({ showing }) => showing());
  layer?.press?.();
  if (layer) return layer.outcome;
  if (route.screen === 'hub') return 'exit';
  back();
  return 'back';
}

export function onBackButton(): void {
  if (backPressed() !== 'exit') return;
  askConfirm({
    title: 'Leave Nimbla?',
    msg: 'You can open it again any time.',
    yes: 'Leave',
    tone: 'primary',
    onYes: () => void quietly(() => appBridge('exitApp')?.exitApp()),
  });
}
