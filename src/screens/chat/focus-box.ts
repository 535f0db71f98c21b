import { dialogOpen, whenAnswered } from '../../chrome/dialogs/dialog';
import { focusField } from '../../chrome/keyboard';
import { route, type ScreenName } from '../../chrome/screens';
import { tour } from '../../chrome/tour';

/** The tap that opened the chat, or closed a dialog, has to end first, or it takes the focus away again. */
const FOCUS_AFTER_MS = 50;

/** A chat opens with the cursor in its box. If a question has come over it by then, that is answered first. */
export function focusOnArrival(screen: ScreenName, box: HTMLElement): void {
  setTimeout(() => {
    if (route.screen !== screen || tour.active()) return;
    if (dialogOpen()) whenAnswered(() => focusOnArrival(screen, box));
    else focusField(box);
  }, FOCUS_AFTER_MS);
}
