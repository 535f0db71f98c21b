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

/** The game time for a text written on the phone, as far as the game has told it. */
export function timeNow(): { time: string; day: number | undefined } {
  const { hour, minute, dayNum } = replica.session.clock ?? {};
  const time = typeof hour === 'number' ? `${pad2(hour)}:${pad2(minute ?? 0)}` : '';
  return { time, day: dayNum ?? undefined };
}
