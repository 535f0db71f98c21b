/**
 * The phone app keeps each text until a snapshot has held it, and sends it again after an outage. One whose chat was
 * cleared before that would come back, so the phone is told of it.
 */
import { type SaveState, saveState } from '../../core/host-env';

/** By id, the chat of each text that came from the phone since the load; null once that was cleared. */
const arrivals = new WeakMap<SaveState, Map<string, string | null>>();

function arrived(): Map<string, string | null> {
  const state = saveState();
  const known = arrivals.get(state) ?? new Map();
  arrivals.set(state, known);
  return known;
}

export const noteArrival = (id: string, chat: string): void => void arrived().set(id, chat);

export function noteCleared(chat: string): void {
  for (const [id, key] of arrived()) if (key === chat) arrived().set(id, null);
}

export const clearedTexts = (): string[] => [...arrived()].flatMap(([id, key]) => (key === null ? id : []));
