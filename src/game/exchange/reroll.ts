import { ensureIds } from '../../chatkit/thread/rules/ids';
import { askConfirm } from '../../chrome/dialogs/confirm';
import { render } from '../../chrome/screens';
import { keyOf, otherId } from '../../conversations/pair';
import { fresh } from '../../core/async';
import type { Conversation, Message } from '../../core/conversation';
import { door, type RerollResult } from '../../core/door';
import { gameLoadSeq } from '../../core/host-env';
import { log } from '../../core/log';
import { session } from '../../core/session';
import { isZoi } from '../../core/text';
import { chatOf, isBusy } from '../store/chat-state';
import { holdStoredForm, isBondNote, type PendingTry } from '../store/held-form';
import { textsOf } from '../store/records';
import { tooYoung, world } from '../town/world';
import { takeBondBack } from './reply-bond';
import { startExchange } from './start';

const REROLL_MAX_DM = 3;
const EDIT_MAX = 600;
const PLAN_READ_WAIT_MS = 60_000;

interface RerollInfo {
  key: string;
  other: string;
  /** The player's answered text, and its words. */
  user: Message;
  text: string;
  /** The reply's first text, and the id of its newest. */
  first: Message;
  id: string | undefined;
  /** Tries made, left and allowed. */
  n: number;
  left: number;
  max: number;
}

function somethingOnItsWay(conv: Conversation): boolean {
  const key = keyOf(conv);
  const { again, typing, planRead } = chatOf(key);
  const readingPlans = planRead && Date.now() - planRead.at < PLAN_READ_WAIT_MS;
  return Boolean(isBusy(key) || again || typing || readingPlans || conv.wait || conv.block);
}

/** The texts that end the chat and the one before them; null when anything else has happened since. */
function newestReply({ msgs }: Conversation, other: string): { user: Message; reply: Message[] } | null {
  const reply: Message[] = [];
  for (const message of [...msgs].reverse()) {
    if (message.k === 'thought' || isBondNote(message)) continue;
    if (message.k !== 'text') return null;
    if (message.from !== other) return { user: message, reply };
    reply.unshift(message);
  }
  return null;
}

/** The reply that can be tried again; null when Try again is closed in this chat. */
export function dmRerollInfo(conv: Conversation | null): RerollInfo | null {
  const me = session.ownerId;
  if (!conv || !me || somethingOnItsWay(conv)) return null;
  const other = otherId(conv);
  if (!isZoi(other) || tooYoung(other) || tooYoung(me) || other in (world.goneIds ?? {})) return null;

  const { user, reply = [] } = newestReply(conv, other) ?? {};
  const [first] = reply;
  if (!first || user?.from !== me || user.rc === 'failed') return null;
  if (reply.some(({ noReroll, planMade }) => noReroll || planMade)) return null;
  const n = first.rr ?? 0;
  const tries = { n, left: Math.max(0, REROLL_MAX_DM - n), max: REROLL_MAX_DM };
  return { key: keyOf(conv), other, user, text: user.t, first, id: reply[reply.length - 1]?.id, ...tries };
}

/** Gives the words it replaced; null when there is nothing new in `words`. */
function edit(text: Message, words: unknown): string | null {
  const [before, after] = [text.t, typeof words === 'string' ? words.trim() : ''];
  if (!after || after === before) return null;
  text.t = after.slice(0, EDIT_MAX);
  text.edited = true;
  return before;
}

function takeReplyOut(
  conv: Conversation,
  { user, first, other, n }: RerollInfo,
  newText?: string,
): PendingTry {
  const backup = conv.msgs.splice(conv.msgs.indexOf(user) + 1);
  const taken = textsOf(backup);
  const texts = taken.map(({ t }) => t);
  const pending: PendingTry = {
    n: n + 1,
    tried: [...(first.rrTried ?? []), texts.join(' ')],
    texts,
    backup,
    userId: user.id,
    oldText: edit(user, newText),
    undone: takeBondBack(backup, user.from, other),
    seq: gameLoadSeq(),
    note: taken.find(({ usedNote }) => usedNote)?.usedNote ?? '',
    treat: taken.find(({ usedTreat }) => usedTreat)?.usedTreat ?? null,
    unhold: () => unhold(),
  };
  const unhold = holdStoredForm(conv, pending);
  user.rc = 'delivered';
  return pending;
}

/** Takes the newest reply out and has the player's text answered anew, with `newText` for its words if given. */
export function rerollDm(conv: Conversation, newText?: string): RerollResult {
  const info = dmRerollInfo(conv);
  if (!info) return { ok: false };
  if (info.left === 0) return { ok: false, left: 0 };
  ensureIds(conv.msgs);
  const pending = takeReplyOut(conv, info, newText);
  chatOf(info.key).pendingTry = pending;
  log.info('dm', 'player tried again', { conv: info.key, n: pending.n, edited: pending.oldText !== null });
  render();
  startExchange(conv, info.user.from, info.other, 'reroll');
  return { ok: true, n: pending.n, left: info.left - 1 };
}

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
