import { type Books, type Conditions, type Deletion, newBooks, type Scripted } from './books';

/** Arguments and results are plain data: they travel over HTTP. */
export const leversOf = (books: Books) => ({
  set: (conditions: Partial<Conditions>): void => void Object.assign(books, conditions),
  /** Presses the sign-in page's button for the newest code. */
  approve(): void {
    const newest = books.signIns.at(-1);
    if (newest?.stage === 'pending') newest.stage = 'approved';
  },
  /** The member's key stops working: "seat_freed", "replaced", "deleted", "membership_ended" or any other word. */
  endKey: (reason: string): void => void books.ended.set(books.key, reason),
  /** The owner reviews the deletion request. */
  decide(status: Deletion['status'], reason?: string): void {
    const { deletion } = books;
    if (deletion?.status !== 'pending') return;
    Object.assign(deletion, { status, decline_reason: reason });
    if (status === 'deleted' && deletion.scope === 'all') books.ended.set(deletion.key, 'deleted');
  },
  /** Queues the next answers of one path, such as "/usage". */
  next(path: string, ...answers: Scripted[]): void {
    books.scripted.set(path, [...(books.scripted.get(path) ?? []), ...answers]);
  },
  /** What arrived, oldest first; with `start`, only the paths that begin so. */
  requests: (start = '') => books.asked.filter(({ path }) => path.startsWith(start)),
  status() {
    const { health, full, member, tier, strikes, overLimit, paused, lastDays } = books;
    return {
      conditions: { health, full, member, tier, strikes, overLimit, paused, lastDays } satisfies Conditions,
      code: books.signIns.at(-1)?.code ?? '',
      keyEnded: books.ended.get(books.key) ?? '',
      deletion: books.deletion?.status ?? 'none',
    };
  },
  reset: (): void => void Object.assign(books, newBooks()),
});

export type MakerLevers = ReturnType<typeof leversOf>;
