/** Game minutes after which an unanswered text is no longer a live question. */
export const OLD_ASK_MIN = 30;

export interface ChatItem {
  /** The answering Zoi wrote it. */
  mine?: boolean;
  time?: string | null;
  day?: number | null;
}

const TIME = /^(\d{1,2}):(\d{2})$/;

function gameMinuteOf({ time, day }: ChatItem): number | null {
  const clock = TIME.exec(time ?? '');
  return clock && typeof day === 'number' ? day * 1440 + Number(clock[1]) * 60 + Number(clock[2]) : null;
}

/** How many of the other side's texts sit unanswered at the chat's end, when even the newest is old; else 0. */
export function oldAsk(items: readonly ChatItem[], nowMin?: number | null): number {
  const unanswered = items.slice(items.map(({ mine }) => Boolean(mine)).lastIndexOf(true) + 1);
  const sentAt = gameMinuteOf(unanswered[unanswered.length - 1] ?? {});
  const isOld = sentAt !== null && typeof nowMin === 'number' && nowMin - sentAt >= OLD_ASK_MIN;
  return isOld ? unanswered.length : 0;
}
