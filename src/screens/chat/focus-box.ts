import { confirmShowing } from '../../chrome/dialogs/confirm';
import { pickerShowing } from '../../chrome/dialogs/picker';
import { focusField } from '../../chrome/keyboard';
import { route, type ScreenName } from '../../chrome/screens';
import { tour } from '../../chrome/tour';

/** The tap that opened the chat has to end first, or it takes the focus away again. */
const FOCUS_AFTER_MS = 50;

/** A chat opens with the cursor in its box, unless something has come over it by then. */
export function focusOnArrival(screen: ScreenName, box: HTMLElement): void {
  setTimeout(() => {
    const covered = tour.active() || confirmShowing() || pickerShowing();
    if (route.screen === screen && !covered) focusField(box);
  }, FOCUS_AFTER_MS);
}
