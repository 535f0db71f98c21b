import { SHIPPING } from '../../core/build';

/** Under the three requests at once that the maker's service allows a key. */
const AI_MAX = 2;
const DEV_AI_MAX = 4;

interface Waiter {
  /** Somebody is waiting on this reply, so it goes ahead of background work. */
  first: boolean;
  start(): void;
}

const slots = { max: SHIPPING ? AI_MAX : DEV_AI_MAX, busy: 0, waiting: [] as Waiter[] };

export const aiStats = (): { busy: number; waiting: number } => ({
  busy: slots.busy,
  waiting: slots.waiting.length,
});

export function useShippedSlots(on: boolean): void {
  slots.max = on ? AI_MAX : DEV_AI_MAX;
}

export function takeFreeSlot(): boolean {
  const free = slots.busy < slots.max;
  if (free) slots.busy++;
  return free;
}

export const queueForSlot = (first: boolean): Promise<void> =>
  new Promise((start) => slots.waiting.push({ first, start }));

/** The slot goes straight to the next waiting request, so that a new one cannot jump the queue. */
export function freeSlot(): void {
  const urgent = slots.waiting.findIndex((waiter) => waiter.first);
  const [next] = slots.waiting.splice(Math.max(urgent, 0), 1);
  if (next) next.start();
  else slots.busy--;
}
