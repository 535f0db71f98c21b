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
  askTryAgain(info, (words) => {
    // A newer text, sent from the player's other device, must not be overwritten with these words.
    const newest = dmRerollInfo(door.threads.get(info.other))?.user.id ?? info.user.id;
    if (samePhone() && newest === info.user.id) door.threads.reroll(info.other, words);
  });
}
