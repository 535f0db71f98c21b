/** The phone's own texts in the replica's chats. */
import { find } from '../../chatkit/thread/rules/ids';
import type { Message } from '../../core/records/conversation';
import type { TalkMessage } from '../../core/records/talk';
import { replica, talkHistory } from '../replica/record';
import { threadWith } from '../replica/threads';
import { originNow } from './ask';
import { outbox, relink } from './queue';
import { type Bubble, isText, sameOrigin, sameZoi, type TextEntry } from './rules';
import { forgetTexts, keepUnsent, unsentTexts } from './unsent';

type Said = Message | TalkMessage;

const chatOf = ({ scope, key }: Bubble, create = false): Said[] =>
  scope === 'talk' ? talkHistory() : (threadWith(key, create)?.msgs ?? []);

const saidIn = (said: Said): string =>
  'role' in said ? `${said.role} ${said.content}` : `${said.k} ${said.from} ${said.t}`;

const sameWords = (chat: Said[], { msg }: Bubble): Said[] =>
  chat.filter((said) => said !== msg && saidIn(said) === saidIn(msg));

const failedHere = (said: Said): boolean =>
  said.rc === 'failed' && unsentTexts().some(({ msg }) => msg === said);

export function placeNow(bubble: Bubble): Pick<TextEntry, 'after' | 'same'> {
  const chat = chatOf(bubble);
  const before = chat[chat.findIndex(({ id }) => id === bubble.msg.id) - 1];
  return {
    after: before?.id ?? '',
    same: sameWords(chat, bubble).filter((said) => !failedHere(said)).length,
  };
}

/** The game gets to know what waits only now. What failed belongs to its own time, above all that is newer. */
function placeFor({ msg, after }: TextEntry, chat: Said[]): number {
  const before = chat.findIndex(({ id }) => id === after);
  const isKnown = before >= 0 || after === '';
  return msg.rc === 'failed' && isKnown ? before + 1 : chat.length;
}

/** How the text's sending ended. The phone keeps it until a snapshot holds it, which may be so already. */
export function settle(text: TextEntry, rc: 'sent' | 'failed'): void {
  const drawn = sameZoi(text.origin, originNow()) ? find(chatOf(text), text.id) : null;
  text.msg.rc = rc;
  if (!drawn || drawn === text.msg) keepUnsent(text);
}

/** The cached copy holds the phone's own texts too, as they were. */
function putBack(text: TextEntry): void {
  const chat = chatOf(text, true);
  const at = chat.findIndex(({ id }) => id === text.id);
  if (at >= 0) chat[at] = text.msg;
  else chat.splice(placeFor(text, chat), 0, text.msg);
  const thread = text.scope === 'dm' ? threadWith(text.key) : null;
  if (thread && text.at > thread.last) thread.last = text.at;
}

/** What was done to a text here, or answers it, was meant for the game's copy. */
function readdress(from: string, to: string | undefined): void {
  for (const { args } of outbox.entries as { args: { id?: string; replyTo?: string } }[]) {
    if (args.id === from) args.id = to;
    if (args.replyTo === from) args.replyTo = to;
  }
}

/** Whether the game's chat holds the text. Under an id of the game's own, it is one more of the same words. */
function hasArrived(text: TextEntry, ours: ReadonlySet<Said>): boolean {
  const { id, msg, same = Infinity } = text;
  const theirs = chatOf(text).filter((said) => !ours.has(said));
  const copy = find(theirs, id) ?? (msg.rc === 'failed' ? null : sameWords(theirs, text)[same]);
  if (copy && id) readdress(id, copy.id);
  return Boolean(copy);
}

/** A snapshot lacks the texts that the game does not know yet. */
export function restoreQueued(cached: boolean): void {
  relink();
  forgetTexts(({ id }) => Boolean(id && replica.session.cleared?.includes(id)));
  const now = originNow();
  const waiting = outbox.entries.filter(isText).filter(({ origin }) => sameOrigin(origin, now));
  const unsent = unsentTexts().filter(({ origin }) => sameZoi(origin, now));
  const inOrder = [...unsent, ...waiting].sort((a, b) => a.at - b.at);
  const ours = new Set<Said>(inOrder.map(({ msg }) => msg));
  const arrived = cached ? [] : inOrder.filter((text) => hasArrived(text, ours));
  forgetTexts((text) => arrived.includes(text));
  for (const text of inOrder) if (!arrived.includes(text)) putBack(text);
}
