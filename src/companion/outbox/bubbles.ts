/** The phone's own texts in the replica's chats. */
import { find } from '../../chatkit/thread/rules/ids';
import type { Receipt } from '../../core/records/conversation';
import { replica, talkHistory } from '../replica/record';
import { threadWith } from '../replica/threads';
import { originNow } from './ask';
import { outbox, relink } from './queue';
import { type Bubble, isText, sameOrigin, sameZoi, type TextEntry } from './rules';
import { forgetTexts, keepUnsent, unsentTexts } from './unsent';

type Chat = { id?: string; rc?: Receipt }[];

const chatOf = ({ scope, key }: Bubble, create = false): Chat =>
  scope === 'talk' ? talkHistory() : (threadWith(key, create)?.msgs ?? []);

export function idBefore(bubble: Bubble): string {
  const chat = chatOf(bubble);
  return chat[chat.findIndex(({ id }) => id === bubble.msg.id) - 1]?.id ?? '';
}

/** The game gets to know what waits only now. What failed belongs to its own time, above all that is newer. */
function placeFor({ msg, after }: TextEntry, chat: Chat): number {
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

/** False when the game's copy of the chat holds the text. The cached copy only holds the phone's own, as it was. */
function putBack(text: TextEntry, cached: boolean): boolean {
  const chat = chatOf(text, true);
  const at = chat.findIndex(({ id }) => id === text.id);
  if (at >= 0 && !cached) return chat[at] === text.msg;
  if (at >= 0) chat[at] = text.msg;
  else chat.splice(placeFor(text, chat), 0, text.msg);
  const thread = text.scope === 'dm' ? threadWith(text.key) : null;
  if (thread && text.at > thread.last) thread.last = text.at;
  return true;
}

/** A snapshot lacks the texts that the game does not know yet. */
export function restoreQueued(cached: boolean): void {
  relink();
  forgetTexts(({ id }) => Boolean(id && replica.session.cleared?.includes(id)));
  const now = originNow();
  const waiting = outbox.entries.filter(isText).filter(({ origin }) => sameOrigin(origin, now));
  const unsent = unsentTexts().filter(({ origin }) => sameZoi(origin, now));
  const inOrder = [...unsent, ...waiting].sort((a, b) => a.at - b.at);
  const arrived = inOrder.filter((text) => !putBack(text, cached));
  forgetTexts((text) => arrived.includes(text));
}
