import { notify } from '../../chrome/notices/banner';
import { render, route } from '../../chrome/screens';
import { shownName } from '../../conversations/names';
import { stripEmoji } from '../../core/basics/text';
import { toast } from '../../core/command';
import { log } from '../../core/log';
import type { LadderReceipt, Message } from '../../core/records/conversation';
import { session } from '../../core/session';
import { view } from '../../core/view';
import type { DmReply } from '../prompt/reply/read-reply';
import { chatOf, setTyping } from '../store/chat-state';
import { setAiStage, setReceipts } from '../store/receipts';
import { push } from '../store/records';
import { phoneGlance, phoneHold } from './phones';
import { type Exchange, newestAsked, planReason } from './state/exchange';

const TOAST_CHARS = 90;
const TOAST_SECONDS = 5;

export function showReceipt(ex: Exchange, state: LadderReceipt, reply?: DmReply): void {
  // A sleeping Zoi reads nothing, and a text they start themselves sends none of the other's.
  if (state === 'read' ? reply?.asleep : ex.event) return;
  setReceipts(ex, state);
  // What had failed and is sent again can stand far behind newer texts.
  for (const text of ex.requestMsgs) if (text.from === ex.sender && text.rc === 'sent') text.rc = state;
  if (state === 'failed') setAiStage(ex, 'failed');
  if (state === 'read') ex.conv.unread[ex.responder] = false;
  log.debug('dm', `receipt: ${state}`, { conv: ex.key });
  render();
  if (state !== 'read') return;
  if (reply?.texts.length) phoneHold(ex.responder, true);
  else phoneGlance(ex.responder);
}

export function showStage(ex: Exchange, stage: 'wait' | 'answered'): void {
  setAiStage(ex, stage);
  ex.claim.retrying = stage === 'wait';
  // With its stage gone, nothing in a save written before the first text would say that a reply is coming.
  const asked = stage === 'answered' && !ex.event && !ex.rr && newestAsked(ex);
  if (asked) asked.replyDue = true;
}

/** The reply has begun, or there will be none. */
export function clearReplyDue(ex: Exchange): void {
  for (const message of ex.requestMsgs) if (message.replyDue) delete message.replyDue;
}

export function showTyping({ key, responder }: Exchange, on: boolean, pause = false): void {
  setTyping(key, on, pause);
  if (!pause) phoneHold(responder, on);
  render();
}

/** What only the first text of a reply carries. */
function markFirst(ex: Exchange, message: Message): void {
  const { outcome, reply } = ex.attempt;
  if (outcome?.actNote) message.usedNote = outcome.actNote;
  if (outcome?.treatFact?.line) {
    const { kind, line, stance, n } = outcome.treatFact;
    message.usedTreat = { kind, line, stance, n };
  }
  if (ex.why === 'proactive' && planReason(ex) === null) {
    message.first = true;
    ex.conv.opened = { by: ex.responder, why: ex.event, told: false };
  }
  if (reply?.replyId) message.replyTo = reply.replyId;
}

/** One banner for the chat, which each text updates; where none can show, the game's own notice. */
function announce({ conv, key, sender, responder, shown }: Exchange, message: Message): void {
  const title = shownName(conv, responder);
  const target = { app: 'dms', id: responder, zoi: sender, msg: message.id } as const;
  if (notify({ key: `dm:${key}`, app: 'dms', title, text: message.t, target })) return;
  if (message === shown[0]) toast(`${title}: ${stripEmoji(message.t).slice(0, TOAST_CHARS)}`, TOAST_SECONDS);
}

export function showText(ex: Exchange, text: string): void {
  const { conv, sender, responder, rr } = ex;
  chatOf(ex.key).draft = undefined;
  const toPlayer = session.ownerId === sender;
  const reading = toPlayer && view.panelOpen && route.screen === 'thread' && route.openId === responder;

  const message = push(conv, responder, 'text', text);
  message.ai = true;
  message.rc = reading ? 'read' : 'delivered';
  if (rr) {
    message.rr = rr.n;
    message.rrTried = rr.tried;
    rr.unhold();
  }
  if (ex.shown.length === 0) {
    markFirst(ex, message);
    clearReplyDue(ex);
  }
  ex.shown.push(message);

  if (!reading) conv.unread[sender] = true;
  if (!reading && toPlayer) announce(ex, message);
  render();
}
