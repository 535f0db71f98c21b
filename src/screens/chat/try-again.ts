import { askConfirm } from '../../chrome/dialogs/confirm';
import { EDIT_MAX } from '../../conversations/try-again';
import type { Tries } from '../../core/records/talk';

/** The box in which the player changes a text of their own. */
export const yourText = (value: string) => ({ value, placeholder: 'Your text', max: EDIT_MAX });

/** The dialog behind the message menu's Try again. */
export function askTryAgain({ text, left, max }: Tries, tryWith: (words: string) => unknown): void {
  if (left <= 0) {
    askConfirm({
      title: 'No tries left',
      msg: `This reply has been tried ${max} times. Send a new text to move on.`,
      yes: 'OK',
      tone: 'primary',
      single: true,
    });
    return;
  }
  askConfirm({
    title: 'Try again?',
    msg: `Same text, a new reply. Change your text first if you like. ${left} of ${max} tries left; the tries together count as one message.`,
    yes: 'Try again',
    tone: 'primary',
    input: yourText(text),
    onYes: (words = '') => tryWith(words),
  });
}
