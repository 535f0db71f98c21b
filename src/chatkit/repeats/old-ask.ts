import { type Dated, sentAt } from '../thread/rules/days';

/** Game minutes after which an unanswered text is no longer a live question. */
export const OLD_ASK_MIN = 30;

interface ChatItem extends Dated {
  /** The answering Zoi wrote it. */
  mine?: boolean;
}

/** How many of the other side's texts sit unanswered at the chat's end, when even the newest is old; else 0. */
export function oldAsk(items: readonly ChatItem[], nowMin?: number | null): number {
  const unanswered = items.slice(items.map(({ mine }) => Boolean(mine)).lastIndexOf(true) + 1);
  const newest = sentAt(unanswered[unanswered.length - 1]);
  const isOld = newest !== null && typeof nowMin === 'number' && nowMin - newest >= OLD_ASK_MIN;
  return isOld ? unanswered.length : 0;
}
