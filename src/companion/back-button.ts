import { closeMenu } from '../chatkit/thread/menu/menu';
import { askConfirm, confirmShowing, hideConfirm } from '../chrome/dialogs/confirm';
import { hidePicker, pickerShowing } from '../chrome/dialogs/picker';
import { back, show } from '../chrome/nav';
import { route } from '../chrome/screens';
import { tour } from '../chrome/tour';
import { appBridge, quietly } from './native';
import { closeCrop, cropShowing } from './pictures/picker';

/** What lies over the screens, the uppermost first. */
const OVERLAYS = [
  { showing: cropShowing, close: closeCrop },
  { showing: confirmShowing, close: hideConfirm },
  { showing: pickerShowing, close: hidePicker },
  { showing: () => document.querySelector('.menu-card') !== null, close: closeMenu },
];

/** The phone's hardware Back button. On "exit" the caller asks whether to leave the app. */
export function backPressed(): 'closed' | 'back' | 'exit' {
  if (tour.back()) return 'back';
  const overlay = OVERLAYS.find(({ showing }) => showing());
  if (overlay) {
    overlay.close();
    return 'closed';
  }
  if (route.screen === 'hub') return 'exit';
  if (route.stack.length > 0) back();
  else show('hub', 'pop');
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
