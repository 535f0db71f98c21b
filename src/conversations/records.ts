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

/** That Zoi's chats that hold a text, newest first. */
export const listedChats = (all: Record<string, Conversation>, me: string | null): Conversation[] =>
  Object.values(all)
    .filter((conv) => conv.ids.some((id) => id === me) && lastText(conv))
    .sort((a, b) => b.last - a.last);
