import { find } from '../../chatkit/thread/rules/ids';
import { render } from '../../chrome/screens';
import { isBondNote } from '../../conversations/texts';
import { toast } from '../../core/command';
import { gameLoadSeq, saveGame } from '../../core/host-env';
import { log } from '../../core/log';
import type { Message } from '../../core/records/conversation';
import { nudgeBond } from '../social/bond/nudge';
import { reversed } from '../social/bond/rules';
import { answeredText, asAnswered, oldReply, type PendingTry } from '../store/held-form';
import { convos } from '../store/records';
import { rememberDm } from '../store/remember';
import type { Admitted, Exchange } from './state/exchange';
import { keepMovesOn } from './state/reply-bond';

type Try = Pick<Admitted, 'conv' | 'key' | 'sender' | 'responder' | 'rr'>;

const sayReplyIsBack = () => toast('Could not try again. The earlier reply is back.', 4);

const inItsSave = ({ seq }: PendingTry): boolean => seq === gameLoadSeq();

/** Puts back what the try took off the relationship, with a fresh note in the chat. */
function restoreBond({ conv, sender, responder }: Try, rr: PendingTry): void {
  if (!rr.undone) return;
  const first = rr.backup.find(({ k, from }) => k === 'text' && from === responder);
  const write = rr.undone.then((moves) =>
    inItsSave(rr) ? nudgeBond(conv, sender, responder, reversed(moves)) : [],
  );
  keepMovesOn(first, write).catch(() => {});
}

/** Those that the chat has by now, in the words that they have there. A household switch has brought it anew. */
function rememberAgain(key: string, rr: PendingTry): void {
  const conv = convos()[key];
  // In another save the same ids have memories of their own.
  if (!conv || !inItsSave(rr)) return;
  for (const { id } of rr.remembered) {
    const text = find(conv.msgs, id);
    if (text) rememberDm(conv, text, true);
  }
}

/** False when a newer text has come in: the old reply is then gone for good. */
function putBack({ conv, key }: Try, rr: PendingTry, reply: Message[]): boolean {
  const answered = answeredText(conv, rr);
  if (answered) {
    // The player has remembered it during the try, in the words that go now.
    if (answered.mem && inItsSave(rr)) {
      rememberDm(conv, answered, false);
      rr.remembered.push(answered);
    }
    asAnswered(answered, rr);
    conv.msgs.push(...reply);
  }
  rememberAgain(key, rr);
  return answered !== null;
}

/** For a Try again that never reached the end of its exchange: the old reply comes back. */
export function rerollBack(attempt: Try, { quiet }: { quiet: boolean }): void {
  const { rr } = attempt;
  rr?.unhold();
  if (!rr || !putBack(attempt, rr, oldReply(rr))) return;
  restoreBond(attempt, rr);
  log.info('dm', 'the new try never ran; the earlier reply is back', { conv: attempt.key });
  if (!inItsSave(rr)) return;
  if (!quiet) sayReplyIsBack();
  saveGame();
  render();
}

/** At the end of a Try again's exchange: when it showed nothing, the old reply comes back. */
export function endTry(ex: Exchange, replyBlocks: boolean): void {
  const { conv, rr } = ex;
  rr?.unhold();
  if (!rr) return;
  if (ex.shown.length > 0) return rememberAgain(ex.key, rr);
  // After a block the old reply's warmth does not return.
  const blocked = replyBlocks || Boolean(conv.block);
  if (!putBack(ex, rr, blocked ? rr.backup.filter((message) => !isBondNote(message)) : oldReply(rr))) return;
  if (!blocked) restoreBond(ex, rr);
  delete conv.wait;
  log.info('dm', 'the new try came to nothing; the earlier reply is back', { conv: ex.key, blocked });
  sayReplyIsBack();
}
