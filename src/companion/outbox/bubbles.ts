/** The phone's own texts in the replica's chats. */
import { find } from '../../chatkit/thread/rules/ids';
import type { Message } from '../../core/records/conversation';
import type { TalkMessage } from '../../core/records/talk';
import { replica, talkHistory } from '../replica/record';
import { threadWith } from '../replica/threads';
import { originNow } from './ask';
import { outbox } from './queue';
import { type Bubble, isText, sameZoi, type TextEntry } from './rules';
import { forgetTexts, keepUnsent, unsentTexts } from './unsent';

type Said = Message | TalkMessage;

const chatOf = ({ scope, key }: Bubble, create = false): Said[] =>
  scope === 'talk' ? talkHistory() : (threadWith(key, create)?.msgs ?? []);

const saidIn = (said: Said): string =>
  'role' in said ? `${said.role} ${said.content}` : `${said.k} ${said.from} ${said.t}`;

const ownTexts = (): TextEntry[] => [...unsentTexts(), ...outbox.entries.filter(isText)];

/** The chat as the game knows it: without the texts that it has yet to show. */
function theirsIn(bubble: Bubble): Said[] {
  const own = new Set<Said>(ownTexts().map(({ msg }) => msg));
  return chatOf(bubble).filter((said) => said !== bubble.msg && !own.has(said));
}

/** The game's copy of a text that is written now will stand behind this. */
export const newestThere = (bubble: Bubble): string => theirsIn(bubble).pop()?.id ?? '';

/** The game gets to know what waits only now. What failed belongs to its own time, above all that is newer. */
function placeFor({ msg, after }: TextEntry, chat: Said[]): number {
  const before = chat.findIndex(({ id }) => id === after);
  if (msg.rc !== 'failed' || (before < 0 && after !== '')) return chat.length;
  const own = new Set<Said>(unsentTexts().map((text) => text.msg));
  const next = chat.findIndex((said, at) => at > before && !own.has(said));
  return next < 0 ? chat.length : next;
}

/** The text's sending has ended. The phone keeps it until a snapshot holds it. */
export function settle(text: TextEntry, rc: 'sent' | 'failed'): void {
  text.msg.rc = rc;
  keepUnsent(text);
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

/** Whether the game has the text. Under an id of its own, the copy is a new text of the same words. */
function hasArrived(text: TextEntry, taken: Set<string | undefined>): boolean {
  const { id, msg, after } = text;
  const chat = theirsIn(text);
  const before = chat.findIndex((said) => said.id === after);
  const news = msg.rc !== 'failed' && (before >= 0 || after === '') ? chat.slice(before + 1) : [];
  const copy = find(chat, id) ?? news.find((said) => saidIn(said) === saidIn(msg) && !taken.has(said.id));
  if (!copy) return false;
  if (id) readdress(id, copy.id);
  taken.add(copy.id);
  return true;
}

/** A snapshot lacks the texts that the game does not know yet. */
export function restoreQueued(cached: boolean): void {
  forgetTexts(({ id }) => Boolean(id && replica.session.cleared?.includes(id)));
  const now = originNow();
  const inOrder = ownTexts()
    .filter(({ origin }) => sameZoi(origin, now))
    .sort((a, b) => a.at - b.at);
  const taken = new Set(inOrder.map(({ id }) => id));
  const arrived = cached ? [] : inOrder.filter((text) => hasArrived(text, taken));
  for (const text of inOrder) if (!cached && text.msg.rc !== 'failed') text.after = newestThere(text);
  forgetTexts((text) => arrived.includes(text));
  for (const text of inOrder) if (!arrived.includes(text)) putBack(text);
}
