import { SHIPPING } from '../../core/build';

/** Under the three requests at once that the maker's service allows a key. */
const AI_MAX = 2;
const DEV_AI_MAX = 4;

interface Waiter {
  /** Somebody is waiting on this reply, so it goes ahead of background work. */
  first: boolean;
  start(): void;
}

/** The slots of one host, so that a server that hangs holds up nobody else's requests. */
export interface Slots {
  busy: number;
  waiting: Waiter[];
}

const byHost = new Map<string, Slots>();
let max = SHIPPING ? AI_MAX : DEV_AI_MAX;

export function slotsOf(host: string): Slots {
  const slots = byHost.get(host) ?? { busy: 0, waiting: [] };
  byHost.set(host, slots);
  return slots;
}

/** Over all hosts. */
export function aiStats(): { busy: number; waiting: number } {
  const sum = { busy: 0, waiting: 0 };
  for (const { busy, waiting } of byHost.values()) {
    sum.busy += busy;
    sum.waiting += waiting.length;
  }
  return sum;
}

export function useShippedSlots(on: boolean): void {
  max = on ? AI_MAX : DEV_AI_MAX;
}

export function takeFreeSlot(slots: Slots, atOnce = false): boolean {
  const free = atOnce || slots.busy < max;
  if (free) slots.busy++;
  return free;
}

export const queueForSlot = (slots: Slots, first: boolean): Promise<void> =>
  new Promise((start) => slots.waiting.push({ first, start }));

/** The slot goes straight to the next waiting request, so that a new one cannot jump the queue. */
export function freeSlot(slots: Slots): void {
  const urgent = slots.waiting.findIndex((waiter) => waiter.first);
  // One that was taken at once, above the limit, is not handed on.
  const [next] = slots.busy > max ? [] : slots.waiting.splice(Math.max(urgent, 0), 1);
  if (next) next.start();
  else slots.busy--;
}
