import { dmRerollInfo } from '../../../conversations/try-again';
import { samePlayed } from '../../../core/async';
import { door } from '../../../core/door';
import type { Conversation } from '../../../core/records/conversation';
import { askTryAgain } from '../../chat/try-again';

/** The dialog behind the message menu's Try again. */
export function askRerollDm(conv: Conversation): void {
  const info = dmRerollInfo(conv);
  if (!info) return;
  const samePhone = samePlayed();
  askTryAgain(info, (words) => samePhone() && door.threads.reroll(info.other, words));
}
