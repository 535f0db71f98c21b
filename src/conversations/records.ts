import type { Conversation } from '../core/records/conversation';
import { lastText } from './texts';

export const emptyChat = (me: string | number, other: string | number): Conversation => ({
  ids: [String(me), String(other)],
  names: {},
  portraits: {},
  msgs: [],
  unread: {},
  last: 0,
});

/** That Zoi's chats that hold a text, newest first. One with only a missed call stays until it is opened. */
export const listedChats = (all: Record<string, Conversation>, me: string | null): Conversation[] =>
  Object.values(all)
    .filter((conv) => conv.ids.some((id) => id === me && (lastText(conv) || conv.unread[id])))
    .sort((a, b) => b.last - a.last);
