import { askConfirm } from '../../../chrome/dialogs/confirm';
import { dmRerollInfo, EDIT_MAX } from '../../../conversations/try-again';
import { fresh } from '../../../core/async';
import type { Conversation } from '../../../core/conversation';
import { door } from '../../../core/door';
import { gameLoadSeq } from '../../../core/host-env';
import { session } from '../../../core/session';

/** The dialog behind the message menu's Try again. */
export function askRerollDm(conv: Conversation): void {
  const info = dmRerollInfo(conv);
  if (!info) return;
  const { other, text, left, max } = info;
  if (left === 0) {
    askConfirm({
      title: 'No tries left',
      msg: `This reply has been tried ${max} times. Send a new text to move on.`,
      yes: 'OK',
      tone: 'primary',
      single: true,
    });
    return;
  }
  const samePhone = fresh(() => [session.ownerId, gameLoadSeq()]);
  askConfirm({
    title: 'Try again?',
    msg: `Same text, a new reply. Change your text first if you like. ${left} of ${max} tries left; the tries together count as one message.`,
    yes: 'Try again',
    tone: 'primary',
    input: { value: text, placeholder: 'Your text', max: EDIT_MAX },
    onYes: (words) => samePhone() && door.threads.reroll(other, words),
  });
}
