import { render } from '../../chrome/screens';
import { firstName } from '../../conversations/names';
import { convKey } from '../../conversations/pair';
import { since } from '../../conversations/texts';
import { guarded } from '../../core/async';
import { gate } from '../../core/gate';
import { saveGame } from '../../core/host-env';
import { log } from '../../core/log';
import type { Conversation } from '../../core/records/conversation';
import { session } from '../../core/session';
import { firstTexts } from '../prompt/ports';
import { unblockPair } from '../social/blocks/unblock';
import { markBlocked, markGone, markJailed } from '../social/undelivered';
import {
  chatOf,
  claimChat,
  type ExchangeOutcome,
  isBusy,
  releaseChat,
  setAgain,
  type Waiter,
} from '../store/chat-state';
import type { PendingTry } from '../store/held-form';
import { setAiStage, setReceipts } from '../store/receipts';
import { push } from '../store/records';
import { isGone, isJailed } from '../town/deaths-jail';
import { tooYoung } from '../town/world';
import { rerollBack } from './reroll-back';
import { runExchange } from './run';
import { type Admitted, type Start, type StartReason, wasStopped } from './state/exchange';
import { oweReply } from './state/owed';
import { dropped, tell } from './state/waiter';

/** For this long the reads that a reply is built from go ahead of background work. */
const REPLY_AHEAD_MS = 15_000;

/** Why texts cannot get through; `atResponder` when it is the sender's texts that end there. */
interface Obstacle {
  why: 'gone' | 'blocked' | 'jail';
  atResponder: boolean;
}

const OBSTACLES = {
  gone: { mark: markGone, source: 'dm', line: 'skipped an exchange with a Zoi who has died' },
  blocked: { mark: markBlocked, source: 'block', line: 'skipped an exchange while blocked' },
  jail: { mark: markJailed, source: 'dm', line: 'skipped an exchange with a Zoi in jail' },
};

function giveFirstTextBack({ why, waiter, sender, responder }: Start): void {
  if (why === 'proactive' && !waiter) firstTexts.proPicked(responder, null, 'dropped', sender, true);
}

function takePendingTry(key: string, rr: PendingTry | null): void {
  // After a load the entry may be the new save's own Try again.
  if (chatOf(key).pendingTry === rr) chatOf(key).pendingTry = undefined;
}

function refuse(start: Start & Pick<Admitted, 'rr'>, outcome: ExchangeOutcome): void {
  giveFirstTextBack(start);
  takePendingTry(start.key, start.rr);
  rerollBack(start, { quiet: outcome.why === 'dropped' });
  tell(start.waiter, outcome);
}

/** What can be said at once, before the chat is claimed. */
function refusalAtOnce({ key, sender, responder, why, waiter }: Start): ExchangeOutcome | null {
  if (tooYoung(sender) || tooYoung(responder)) {
    log.info('dm', 'skipped an exchange with a Zoi too young for a phone', { conv: key, why });
    return dropped('too young');
  }
  // An exchange with a waiter never queues: its caller tries again later.
  if (waiter && isBusy(key)) return { status: 'busy', shown: 0 };
  if (responder === session.ownerId) {
    log.info('dm', 'skipped an exchange: the player answers as that Zoi', { conv: key, why });
    return dropped('played');
  }
  return null;
}

/** A Zoi who blocked somebody and then texts them has ended the block. */
function passBlock(start: Start): Obstacle | null {
  const { conv, sender, responder, why, event } = start;
  if (!conv.block || why === 'unblock') return null;
  const { by, own } = conv.block;
  if (by !== sender || own || event) return { why: 'blocked', atResponder: by === responder || Boolean(own) };
  unblockPair(conv, 'texted them');
  // The other's own block may have waited under it.
  return passBlock(start);
}

/** The texts have arrived. If the player does not answer them, the reader does once somebody else is played. */
function leaveToPlayer(start: Start): void {
  const { conv, sender, responder, why } = start;
  if (passBlock(start)) return markBlocked(conv, sender, responder, why);
  const texts = { ...start, upto: conv.msgs.length };
  setReceipts(texts, 'delivered');
  setAiStage(texts, 'answered');
  oweReply(start, { status: 'unread' });
  saveGame();
  render();
}

/** Their texts wait for the release, which is said once. Each check-back ends here too, and brings no new text. */
function holdUntilRelease({ conv, sender, responder, why, event, rr }: Admitted): void {
  if (event || rr) return;
  const owed = why === 'check-back' ? conv.wait : undefined;
  const note = `${firstName(conv, sender)} is in jail. The text goes out after the release.`;
  const sinceAnswer = since(conv.msgs, ({ k, from }) => k === 'text' && from === responder);
  if (!owed && !sinceAnswer.some(({ t }) => t === note)) push(conv, sender, 'note', note);
  oweReply({ conv, sender, responder }, { status: owed?.status ?? 'unread' });
  saveGame();
  render();
}

function endAt(start: Admitted, { why, atResponder }: Obstacle): void {
  const { conv, key, sender, responder, event } = start;
  const { mark, source, line } = OBSTACLES[why];
  releaseChat(key);
  setAgain(key, false);
  if (atResponder && !event) mark(conv, sender, responder, start.why);
  else log.info(source, line, { conv: key, why: start.why });
  refuse(start, dropped(why));
  if (why === 'jail' && !atResponder) holdUntilRelease(start);
}

async function passGates(start: Admitted): Promise<void> {
  const { sender, responder } = start;
  const [responderGone, senderGone, responderJailed, senderJailed] = await Promise.all([
    isGone(responder),
    isGone(sender),
    isJailed(responder),
    isJailed(sender),
  ]);
  if (wasStopped(start)) return refuse(start, dropped('dropped'));
  if (responderGone || senderGone) return endAt(start, { why: 'gone', atResponder: responderGone });
  const block = passBlock(start);
  if (block) return endAt(start, block);
  if (responderJailed || senderJailed) return endAt(start, { why: 'jail', atResponder: responderJailed });
  takePendingTry(start.key, start.rr);
  return runExchange(start);
}

/**
 * The only door into an exchange: decides whether it may run, claims the chat and hands it on. `event` is why
 * the responder writes unasked; `waiter` is told once how it ended.
 */
export function startExchange(
  conv: Conversation,
  sender: string,
  responder: string,
  why: StartReason,
  event = '',
  waiter?: Waiter,
): void {
  const key = convKey(sender, responder);
  const rr = (why === 'reroll' && chatOf(key).pendingTry) || null;
  const start = { conv, key, sender, responder, why, event, waiter, rr };
  if (why === 'send' || why === 'queued') gate.front(REPLY_AHEAD_MS);

  const refusal = refusalAtOnce(start);
  if (refusal) {
    refuse(start, refusal);
    if (refusal.why === 'played' && !event && !rr) leaveToPlayer(start);
  } else if (isBusy(key)) {
    giveFirstTextBack(start);
    setAgain(key, true);
  } else {
    const claim = claimChat(key, { conv, sender, responder });
    const startQueued = () => startExchange(conv, sender, responder, 'queued');
    guarded('dm', 'the start of an exchange', () => passGates({ ...start, claim, startQueued }));
  }
}
