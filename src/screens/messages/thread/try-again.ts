import { dmRerollInfo } from '../../../conversations/try-again';
import { fresh } from '../../../core/async';
import { door } from '../../../core/door';
import { gameLoadSeq } from '../../../core/host-env';
import type { Conversation } from '../../../core/records/conversation';
import { session } from '../../../core/session';
import { askTryAgain } from '../../chat/try-again';

/** The dialog behind the message menu's Try again. */
export function askRerollDm(conv: Conversation): void {
  const info = dmRerollInfo(conv);
  if (!info) return;
  const samePhone = fresh(() => [session.ownerId, gameLoadSeq()]);
  askTryAgain(info, (words) => samePhone() && door.threads.reroll(info.other, words));
}
