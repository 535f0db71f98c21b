import { convKey } from '../../conversations/pair';
import { emptyChat, listedChats } from '../../conversations/records';
import { pad2 } from '../../core/basics/text';
import type { Conversation } from '../../core/records/conversation';
import { playedId, replica } from './record';

export const threadList = (): Conversation[] => listedChats(replica.threads, playedId());

/** The played Zoi's chat with another; none while nobody is played. */
export function threadWith(other: string, create = false): Conversation | null {
  const me = playedId();
  if (!me) return null;
  const key = convKey(me, other);
  if (create) replica.threads[key] ??= emptyChat(me, other);
  return replica.threads[key] ?? null;
}

/** The game time for a text written on the phone; empty while the game has not told it. */
export function timeNow(): string {
  const { hour, minute } = replica.session.clock ?? {};
  return typeof hour === 'number' ? `${pad2(hour)}:${pad2(minute ?? 0)}` : '';
}
