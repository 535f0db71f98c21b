import { guarded } from '../../../core/async';
import { chatOf, type ExchangeOutcome, type Waiter } from '../../store/chat-state';

export function tell(waiter: Waiter | undefined, outcome: ExchangeOutcome): void {
  guarded('dm', 'the waiter', () => waiter?.(outcome));
}

export const dropped = (why: ExchangeOutcome['why']): ExchangeOutcome => ({
  status: 'dropped',
  shown: 0,
  why,
});

/** Leaves the waiter where a stop from outside finds it. The one it gives back is told only once. */
export function registerWaiter(key: string, waiter: Waiter | undefined): Waiter | undefined {
  const chat = chatOf(key);
  let told = false;
  const once: Waiter = (outcome) => {
    if (chat.waiter === once) chat.waiter = undefined;
    if (told) return;
    told = true;
    waiter?.(outcome);
  };
  chat.waiter = waiter && once;
  return chat.waiter;
}
