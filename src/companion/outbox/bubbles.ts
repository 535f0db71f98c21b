/** The phone's own texts in the replica's chats. */
import { find, noteCopy } from '../../chatkit/thread/rules/ids';
import type { Message } from '../../core/records/conversation';
import type { TalkMessage } from '../../core/records/talk';
import { replica, talkHistory } from '../replica/record';
import { threadWith } from '../replica/threads';
import { originNow } from './ask';
import { dequeue, outbox } from './queue';
import { type Bubble, isText, sameZoi, type TextEntry } from './rules';

type Said = Message | TalkMessage;

const chatOf = ({ scope, key }: Bubble, create = false): Said[] =>
  scope === 'talk' ? talkHistory() : (threadWith(key, create)?.msgs ?? []);

const saidIn = (said: Said): string =>
  'role' in said ? `${said.role} ${said.content}` : `${said.k} ${said.from} ${said.t}`;

/** The chat as the game knows it: without the texts that it has yet to show. */
function theirsIn(text: TextEntry): Said[] {
  const own = new Set<Said>(outbox.entries.filter(isText).map(({ msg }) => msg));
  return chatOf(text).filter((said) => !own.has(said));
}

const sameWords = (chat: Said[], { msg }: TextEntry): Said[] =>
  chat.filter((said) => saidIn(said) === saidIn(msg));

/** For a text that goes off: when it is next looked for, it may stand there under an id of the game's own. */
export function noteOthers(text: TextEntry): void {
  const theirs = theirsIn(text);
  text.others = sameWords(theirs, text).map(({ id }) => id);
  text.after = theirs.pop()?.id ?? '';
}

/** The game gets to know what waits only now. What failed belongs to its own time, above all that is newer. */
function placeFor(text: TextEntry, chat: Said[]): number {
  const theirs = theirsIn(text);
  const before = theirs.findIndex(({ id }) => id === text.after);
  if (text.msg.rc !== 'failed' || (before < 0 && text.after !== '')) return chat.length;
  const next = theirs[before + 1];
  return next ? chat.indexOf(next) : chat.length;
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

/** Those that the game has. Under an id of its own, the copy of one is a new text of the same words. */
function arrivedOf(texts: readonly TextEntry[]): TextEntry[] {
  const taken = new Set(texts.map(({ id }) => id));
  return texts.filter((text) => {
    const { id, others } = text;
    const isNew = (said: Said) => said.id && others && !others.includes(said.id) && !taken.has(said.id);
    const theirs = theirsIn(text);
    const copy = find(theirs, id) ?? sameWords(theirs, text).find(isNew);
    if (!copy) return false;
    if (id && copy.id && id !== copy.id) noteCopy(id, copy.id);
    taken.add(copy.id);
    return true;
  });
}

/** A snapshot holds them, or their chat was cleared and would come back with them. */
export function forgetTexts(goes: (text: TextEntry) => boolean): void {
  const gone = outbox.entries.filter(isText).filter(goes);
  if (gone.length > 0) dequeue(...gone);
}

/** The played Zoi's. */
export const textsNow = (): TextEntry[] =>
  outbox.entries.filter(isText).filter(({ origin }) => sameZoi(origin, originNow()));

/** A snapshot lacks the texts that the game does not know yet. */
export function restoreTexts(cached: boolean): void {
  forgetTexts(({ id }) => Boolean(id && replica.session.cleared?.includes(id)));
  const arrived = cached ? [] : arrivedOf(textsNow());
  forgetTexts((text) => arrived.includes(text));
  for (const text of textsNow()) {
    // What a snapshot without the text holds is not the text.
    if (!cached && text.others) noteOthers(text);
    putBack(text);
  }
}
