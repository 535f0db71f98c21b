import { msSince } from '../basics/numbers';
import { log } from '../log';

/** Looks in a row, a second apart, in which the game was asked and answered nothing. */
const OUTAGE_LOOKS = 5;

const SAME_REFUSAL_MS = 300_000;

/** By command and words: when it was logged last, and how often it has come since. */
const refusals = new Map<string, { loggedAt: number; leftOut: number }>();

const watch = { asked: false, quietLooks: 0, failed: new Set<string>() };

/** The game refuses everything or says nothing. Counted in looks: a clock that jumps is no outage. */
export const inOutage = (): boolean => watch.quietLooks >= OUTAGE_LOOKS;

export function noteAsked(): void {
  watch.asked = true;
}

export function noteAnswered(): void {
  watch.asked = false;
  watch.quietLooks = 0;
  watch.failed.clear();
}

export function lookForOutage(): void {
  if (watch.asked) watch.quietLooks++;
}

function failedInThisOutage(command: string): boolean {
  if (!inOutage()) return false;
  const known = watch.failed.has(command);
  watch.failed.add(command);
  return known;
}

/**
 * What the log is told of a failure besides itself, or null when it need not hear of it. The polls alone
 * would fill both log files, in an outage or when the game keeps refusing just one of them.
 */
export function failureNews(command: string, words: string): { left_out?: number } | null {
  if (failedInThisOutage(command)) return null;
  const key = `${command} ${words}`;
  const { loggedAt, leftOut } = refusals.get(key) ?? { loggedAt: -Infinity, leftOut: 0 };
  const isNews = msSince(loggedAt) >= SAME_REFUSAL_MS || loggedAt <= log.clearedAt();
  refusals.set(key, isNews ? { loggedAt: Date.now(), leftOut: 0 } : { loggedAt, leftOut: leftOut + 1 });
  if (!isNews) return null;
  return leftOut > 0 ? { left_out: leftOut } : {};
}
