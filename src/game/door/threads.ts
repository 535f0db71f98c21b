/*
 * Puts the direct messages behind the door, as thin methods over the chat store and the exchange
 * code. Callers name a chat by the other Zoi's id; the played Zoi's side comes from the session at
 * each call. Most methods look the chat up without creating it and do nothing when there is none,
 * while open and enter ask for it to be created.
 */
import { dropWordless } from '../../chatkit/thread/rules/drafts';
import { ensureIds, find } from '../../chatkit/thread/rules/ids';
import { noteEntered } from '../../conversations/names';
import { convKey } from '../../conversations/pair';
import { setRx } from '../../conversations/texts';
import type { Threads } from '../../core/door/types';
import { saveGame } from '../../core/host-env';
import { session } from '../../core/session';
import { draftNow } from '../exchange/asking/draft';
import { playerBlock, playerUnblock } from '../exchange/player-block';
import { rerollDm } from '../exchange/reroll';
import { retryFailed, sendText } from '../exchange/send';
import { clearChats } from '../exchange/stop';
import { chatOf, isAnswering, isIdle } from '../store/chat-state';
import { markRead } from '../store/receipts';
import { getConv, myConvos, storeWasDamaged } from '../store/records';
import { rememberDm } from '../store/remember';
import { repairRawReplies } from '../store/repair';

/**
 * With no played Zoi the key is built from an empty id, so callers need no check of their own.
 */
const keyWith = (other: string): string => convKey(session.ownerId ?? '', other);

/** The direct messages as the game keeps them. The phone app puts its replica behind the door instead. */
export const threads: Threads = {
  list: myConvos,
  get: (other) => getConv(other),
  open: (other) => getConv(other, true),
  unreadCount: () => myConvos().filter(({ unread }) => unread[session.ownerId ?? '']).length,
  send: (other, text, replyTo, id) => sendText(String(other), { text: String(text), replyTo, id }),
  damaged: storeWasDamaged,
  block: playerBlock,
  unblock: playerUnblock,
  clear: clearChats,

  enter(other) {
    const conv = getConv(other, true);
    if (conv) noteEntered(conv, other);
    return conv;
  },

  activity(other) {
    const { typing = false, typingFade = false } = chatOf(keyWith(other));
    return { typing, typingFade, idle: isIdle(keyWith(other)) };
  },

  // Null means that nobody is answering the player; an empty string means that a reply is under
  // way but has no words yet.
  writing: (other) => (isAnswering(keyWith(other), session.ownerId) ? draftNow(keyWith(other)) : null),

  retry(other) {
    const conv = getConv(other);
    if (conv) retryFailed(conv, String(other));
  },

  reroll(other, text) {
    const conv = getConv(other);
    return conv ? rerollDm(conv, text) : { ok: false };
  },

  hold: (other) => chatOf(keyWith(other)).running?.hold?.(),

  // The receipts and the unread flag are separate records, and unreadCount looks only at the flag,
  // so both are set. The inner call is the imported function, not this method.
  markRead(other) {
    const conv = getConv(other);
    if (!conv || !session.ownerId) return;
    markRead(conv, session.ownerId);
    conv.unread[session.ownerId] = false;
  },

  // Changes the stored chat in place. ids come last, so they are given to the list as the two
  // steps before have left it.
  tidy(other) {
    const conv = getConv(other);
    if (!conv) return;
    dropWordless(conv.msgs);
    repairRawReplies(conv);
    ensureIds(conv.msgs);
  },

  // Saves at once, unlike showThought, which only flips a flag on the message.
  react(other, msgId, kind) {
    const message = find(getConv(other)?.msgs ?? [], msgId);
    if (!message || !session.ownerId) return;
    setRx(message, session.ownerId, kind);
    saveGame();
  },

  showThought(other, msgId, open) {
    const thought = find(getConv(other)?.msgs ?? [], msgId);
    if (thought) thought.open = open;
  },

  remember(other, msgId, on) {
    const conv = getConv(other);
    const message = conv && find(conv.msgs, msgId);
    if (message) rememberDm(conv, message, on);
  },
};
