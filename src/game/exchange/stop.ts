import { render } from '../../chrome/screens';
import { emptyChat } from '../../conversations/records';
import { guarded } from '../../core/async';
import { saveGame } from '../../core/host-env';
import { log } from '../../core/log';
import type { Conversation } from '../../core/records/conversation';
import { stopRingOf } from '../social/rings/ring';
import { markGone } from '../social/undelivered';
import { chatKeys, chatOf, dropActivity, dropChat, isBusy } from '../store/chat-state';
import { convos, dropSetAside } from '../store/records';
import { noteCleared } from './arrivals';
import { phoneHold } from './phones';
import { dropped, tell } from './state/waiter';

/** A cancelled exchange never reaches its finish, so its waiter is told here. False when none ran. */
function cancelExchange(key: string): boolean {
  const chat = chatOf(key);
  if (!chat.running) return false;
  guarded('dm', 'cancel', () => chat.running?.cancel());
  tell(chat.waiter, dropped('stopped'));
  return true;
}

/** A block, too, can come with a backup. */
const hasSameTexts = ({ msgs, block }: Conversation, loaded: Conversation): boolean =>
  !block === !loaded.block &&
  msgs.length === loaded.msgs.length &&
  msgs.every(({ id }, place) => id === loaded.msgs[place]?.id);

/** A restored chat can differ in a tapback only, but an answer on its way goes on changing what its texts carry. */
const isUnchanged = (key: string, conv: Conversation, loaded: Conversation): boolean =>
  JSON.stringify(conv) === JSON.stringify(loaded) || (isBusy(key) && hasSameTexts(conv, loaded));

/**
 * Puts the record that the newest answer writes to, and after it what it has set off, back into its place. False
 * when the load has changed the chat.
 */
function keepAnswering(key: string): boolean {
  const [{ claim }, loaded] = [chatOf(key), convos()[key]];
  if (!claim || !loaded || !isUnchanged(key, claim.conv, loaded)) return false;
  convos()[key] = claim.conv;
  return true;
}

/** Nothing of an old state may go on in a new one. A household switch only brings the same chats anew. */
export function stopExchanges(otherSave: boolean): void {
  const stopped = chatKeys().filter((key) => otherSave || !keepAnswering(key));
  for (const key of stopped) cancelExchange(key);
  for (const key of stopped) dropActivity(key);
}

/** Stops the reply that is being written in this chat. False when there was none. */
export function stopReply(key: string): boolean {
  if (!cancelExchange(key)) return false;
  const { claim } = chatOf(key);
  for (const zoi of claim ? [claim.sender, claim.responder] : []) phoneHold(zoi, false);
  dropActivity(key);
  // No answer is coming, so the texts must not go on saying that one is.
  for (const message of convos()[key]?.msgs ?? []) {
    delete message.aiStage;
    delete message.replyDue;
  }
  return true;
}

/** Whoever has died rings and types no more, and what was on its way to them does not arrive. */
export function stopTheDead(zoi: string): void {
  stopRingOf(zoi);
  for (const key of chatKeys()) {
    const [{ claim }, conv] = [chatOf(key), convos()[key]];
    if (conv && claim?.responder === zoi && stopReply(key)) markGone(conv, claim.sender, zoi, 'death');
  }
}

/** Clearing the texts lifts no block. A new record, because late work writes only to the one that it knows. */
function withoutTexts({
  ids,
  names,
  portraits,
  block,
  blockTimes,
  after,
}: Conversation): Conversation | null {
  if (!block && !blockTimes && !after) return null;
  return { ...emptyChat(...ids), names, portraits, block, blockTimes, after };
}

function clearChat(key: string): void {
  stopReply(key);
  dropChat(key);
  noteCleared(key);
  const store = convos();
  const left = store[key] && withoutTexts(store[key]);
  if (left) store[key] = left;
  else delete store[key];
  dropSetAside(key);
  log.info('dm', 'player cleared a DM chat', { conv: key });
}

export function clearChats(keys: string[]): void {
  for (const key of keys) clearChat(key);
  saveGame();
  render();
}
