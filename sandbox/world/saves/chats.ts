import type { Conversation, Message } from '../../../src/core/records/conversation';
import { fullName, type Person } from '../person';

export type Line = [from: number, day: number, time: string, words: string];

const HOUR_MS = 3_600_000;

/** The key of a pair's chat: the smaller id first, by string order. */
export const chatKey = (a: number, b: number): string => [String(a), String(b)].sort().join('_');

/** A chat as the mod stores it, seen from `mine`: the other's texts are the AI's, and all has been read. */
export function storedChat(mine: Person, other: Person, lines: Line[], hoursAgo = 0): Conversation {
  const message = ([from, day, time, t]: Line): Message => ({
    from: String(from),
    k: 'text',
    t,
    day,
    time,
    rc: 'read',
    ...(from === other.id && { ai: true }),
  });
  return {
    ids: [String(mine.id), String(other.id)],
    names: { [mine.id]: fullName(mine), [other.id]: fullName(other) },
    portraits: {},
    msgs: lines.map(message),
    unread: {},
    last: Date.now() - hoursAgo * HOUR_MS,
  };
}
