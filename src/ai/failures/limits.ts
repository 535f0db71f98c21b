import { guarded } from '../../core/async';

const UNNAMED_LIMIT_S = 30 * 60;

/** What the screens show of the AI's refusals. The newest refusal replaces the last, and nothing is stored. */
const shown = { limitUntil: 0, giveUpWords: '' };
const listeners: (() => void)[] = [];

function moveLimit(until: number): void {
  if (until === shown.limitUntil) return;
  shown.limitUntil = until;
  for (const listener of listeners) guarded('ai', 'a message limit listener', listener);
}

/** Starts or moves the player's message limit; 0 or less means that the server named no length. */
export function setLimit(seconds: number): void {
  moveLimit(Date.now() + (seconds > 0 ? seconds : UNNAMED_LIMIT_S) * 1000);
}

export const clearLimit = (): void => moveLimit(0);

/** The message limit while it lasts. It runs out silently: the screens redraw on their own timers. */
export function limit(): { until: number; secs: number } | null {
  const leftMs = shown.limitUntil - Date.now();
  if (leftMs > 0) return { until: shown.limitUntil, secs: Math.round(leftMs / 1000) };
  shown.limitUntil = 0;
  return null;
}

/** The listener is told when the limit starts, moves or is lifted. */
export function onLimit(listener: () => void): void {
  listeners.push(listener);
}

/** The player's words for the newest exchange that ended as "Not delivered", or none. */
export const failWhy = (): string => shown.giveUpWords;

export function setFailWhy(words: string): void {
  shown.giveUpWords = words;
}
