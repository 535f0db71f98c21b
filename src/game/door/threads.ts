import { ensureIds, find } from '../../chatkit/thread/rules/ids';
import { convKey } from '../../conversations/pair';
import type { Threads } from '../../core/door';
import { saveGame } from '../../core/host-env';
import { session } from '../../core/session';
import { rerollDm } from '../exchange/reroll';
import { retryFailed, sendText } from '../exchange/send';
import { clearChats } from '../exchange/stop';
import { chatOf } from '../store/chat-state';
import { markRead } from '../store/receipts';
import { getConv, myConvos, setRx } from '../store/records';
import { rememberDm } from '../store/remember';
import { repairRawReplies } from '../store/repair';

/** The direct messages as the game keeps them. The phone app puts its replica behind the door instead. */
export const threads: Threads = {
  list: myConvos,
  get: (other) => getConv(other),
  open: (other) => getConv(other, true),
  unreadCount: () => myConvos().filter(({ unread }) => unread[session.ownerId ?? '']).length,
  send: (other, text, replyTo, id) => sendText(String(other), { text: String(text), replyTo, id }),
  clear: clearChats,

  retry(other) {
    const conv = getConv(other);
    if (conv) retryFailed(conv, String(other));
  },

  reroll(other, text) {
    const conv = getConv(other);
    return conv ? rerollDm(conv, text) : { ok: false };
  },

  hold(other) {
    if (session.ownerId) chatOf(convKey(session.ownerId, other)).running?.hold?.();
  },

  markRead(other) {
    const conv = getConv(other);
    if (!conv || !session.ownerId) return;
    markRead(conv, session.ownerId);
    conv.unread[session.ownerId] = false;
  },

  tidy(other) {
    const conv = getConv(other);
    if (!conv) return;
    repairRawReplies(conv);
    ensureIds(conv.msgs);
  },

  react(other, msgId, kind) {
    const message = find(getConv(other)?.msgs ?? [], msgId);
    if (!message || !session.ownerId) return;
    setRx(message, session.ownerId, kind);
    saveGame();
  },

  remember(other, msgId, on) {
    const conv = getConv(other);
    const message = conv && find(conv.msgs, msgId);
    if (message) rememberDm(conv, message, on);
  },
};
