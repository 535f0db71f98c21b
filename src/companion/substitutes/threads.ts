/*
 * Serves the chat screens from the replica's threads and passes changes on to the game. A change
 * is usually made in the replica first, so the screen need not wait, and then told through the
 * outbox; a sent text also takes its message object along. Reroll is the exception: it changes
 * nothing here and waits for the game's answer. The game's typing reports are kept apart from the
 * threads and replace one another whole.
 */
import { dropWordless } from '../../chatkit/thread/rules/drafts';
import { ensureIds, find, newId } from '../../chatkit/thread/rules/ids';
import { noteEntered } from '../../conversations/names';
import { convKey } from '../../conversations/pair';
import { setRx, textsOf } from '../../conversations/texts';
import { isRecord } from '../../core/basics/text';
import type { Threads } from '../../core/door/types';
import type { Conversation, Message } from '../../core/records/conversation';
import { syncReplying } from '../../screens/messages/thread/composer';
import { ask, originNow, redraw } from '../outbox/ask';
import { forgetTexts } from '../outbox/bubbles';
import { tell, tellNow } from '../outbox/changes';
import { typingBeat } from '../outbox/hold';
import { notDone, refusalIn } from '../outbox/not-done';
import { sendAgain, sendMsg } from '../outbox/texts';
import { failureWords, NO_TRY_AGAIN } from '../outbox/words';
import { playedId, replica } from '../replica/record';
import { threadList, threadWith, timeNow } from '../replica/threads';

/** The game's last typing report: the played Zoi's words so far, by the Zoi they are answering. */
const report = { writing: {} as Record<string, unknown> };

/**
 * Anything but a record clears the report. The composer is synced after the report is stored, as
 * it would otherwise show the words before.
 */
export function setWriting(writing: unknown): void {
  report.writing = isRecord(writing) ? writing : {};
  syncReplying();
}

declare module '../../screens/phone-api' {
  interface HostApi {
    setWriting: typeof setWriting;
  }
}

/**
 * Empty while nobody is played, so it can serve as a key without a null check.
 */
const me = (): string => playedId() ?? '';
const messagesWith = (other: string): Message[] => threadWith(other)?.msgs ?? [];
const holdBurst = typingBeat('threads.hold');

function open(other: string): Conversation | null {
  // Must be read before the next line, which creates a missing thread. Afterwards the thread would
  // never look new, and the game would not be told of it.
  const isNew = !threadWith(other);
  const thread = threadWith(other, true);
  if (thread && isNew) tell('threads.open', { other: String(other) });
  return thread;
}

/**
 * It runs at every drawing of an open chat, so it sends only when it changed something. Nobody reads what comes while
 * the app is in the background.
 */
function markRead(other: string): void {
  const thread = threadWith(other);
  if (!thread || document.hidden) return;
  // Only the other side's AI texts count; one's own and those already read are passed over.
  const unseen = thread.msgs.filter(
    ({ k, ai, from, rc }) => k === 'text' && ai && from !== me() && rc !== 'read',
  );
  // The flag is checked too: it can be set with no unseen text left, and then still has to be
  // cleared on both sides.
  if (unseen.length === 0 && !thread.unread[me()]) return;
  for (const text of unseen) text.rc = 'read';
  thread.unread[me()] = false;
  tell('threads.markRead', { other: String(other) });
}

/**
 * The bubble is in the thread and drawn before the request starts. The id is made here and travels
 * with the text, so both sides can name the same message. Without a thread nothing is sent and the
 * result is undefined.
 */
function send(to: string, text: string, replyTo: string | null = null): Promise<void> | undefined {
  const [other, id] = [String(to), newId()];
  const thread = threadWith(other, true);
  if (!thread) return undefined;
  const msg: Message = { id, from: me(), k: 'text', t: text, ...timeNow(), rc: 'sent' };
  if (replyTo) msg.replyTo = replyTo;
  thread.msgs.push(msg);
  thread.last = Date.now();
  thread.unread[other] = true;
  redraw();
  // The message object itself goes along, beside the scope and key by which forgetTexts can later
  // pick out this text.
  return sendMsg('threads.send', { other, text, replyTo, id }, { msg, scope: 'dm', key: other });
}

/**
 * Own texts still marked 'failed' go back to 'sent' before the redraw, so the chat stops showing
 * them as failed while the game is asked to try again.
 */
function retry(to: string): void {
  const other = String(to);
  sendAgain('dm', other);
  for (const text of textsOf(messagesWith(other)))
    if (text.from === me() && text.rc === 'failed') text.rc = 'sent';
  tell('threads.retry', { other });
  redraw();
}

/**
 * Does not reject: a refusal and a failed request both end in a notice, and the caller can read
 * `ok`. A refusal still returns the game's own answer.
 */
async function reroll(other: string, text?: string): Promise<{ ok: boolean }> {
  try {
    const answer = await ask('threads.reroll', { other: String(other), text });
    const refusal = refusalIn(answer, NO_TRY_AGAIN);
    if (refusal) notDone(refusal);
    return answer;
  } catch (failure) {
    notDone(failureWords(failure));
    return { ok: false };
  }
}

function clear(keys: string[]): Promise<{ ok: boolean }> {
  // Taken now, so that texts of a save loaded in the meantime are not forgotten with these.
  const saveId = originNow()?.saveId;
  return tellNow('threads.clear', { keys }, () => {
    for (const key of keys) delete replica.threads[key];
    forgetTexts(
      ({ scope, origin, key }) =>
        scope === 'dm' && origin.saveId === saveId && keys.includes(convKey(origin.ownerId, key)),
    );
  });
}

/** The direct messages from the replica. Every change also goes to the game, which writes the answers. */
export const threads: Threads = {
  list: threadList,
  get: (other) => threadWith(other),
  unreadCount: () => threadList().filter(({ unread }) => unread[me()]).length,
  open,
  markRead,
  send,
  retry,
  reroll,
  clear,
  hold: (other) => holdBurst({ other: String(other) }),
  // Null means no report for this Zoi, and an empty string means a report without words.
  writing: (other) => (other in report.writing ? String(report.writing[other] ?? '') : null),
  // The game does not tell these. It refuses a Try again while it is busy with the chat.
  activity: () => ({ typing: false, typingFade: false, idle: true }),
  damaged: () => false,

  // Wordless texts go first, so that no ids are made for messages about to be dropped.
  tidy(other) {
    dropWordless(messagesWith(other));
    ensureIds(messagesWith(other));
  },

  // The thread is opened first, so that markRead finds it. Without a thread, markRead returns by
  // itself and no name is noted.
  enter(other) {
    const thread = open(other);
    markRead(other);
    if (thread) noteEntered(thread, other);
    return thread;
  },

  // The game is told even when the message is not found here, as it may hold it.
  react(other, id, kind) {
    const message = find(messagesWith(other), id);
    if (message) setRx(message, me(), kind);
    tell('threads.react', { other: String(other), id, kind });
  },

  remember(other, id, on) {
    const message = find(messagesWith(other), id);
    if (message) message.mem = Boolean(on);
    tell('threads.remember', { other: String(other), id, on: Boolean(on) });
  },

  // Stays on the phone: nothing is sent. A closed thought drops to undefined instead of false.
  showThought(other, id, open) {
    const thought = find(messagesWith(other), id);
    if (thought) thought.open = open || undefined;
  },
};
