import type { FailureHints } from '../failures/failure';
import { wholeSeconds } from '../failures/waits';
import { draw, PACE } from './times';

export const RETRY_MS: readonly number[] = [20_000, 60_000, 180_000];
const KEY_RETRY_MS = [3000, 15_000];
const THROTTLE_TRIES = 4;
const GATEWAY_RETRY_MS = 3000;

/** The retries that one exchange has used, by kind. */
interface Tally {
  key: number;
  throttled: number;
  timeouts: number;
  slow: number;
}

export const NO_RETRIES: Readonly<Tally> = { key: 0, throttled: 0, timeouts: 0, slow: 0 };

interface RetryPlan {
  /** Absent: give up. */
  retry?: { waitMs: number; tally: Tally };
  /** The log line, as it goes on after "attempt" and its number. */
  note?: { level: 'info' | 'warn'; words: string };
}

const giveUp = (level: 'info' | 'warn', words: string): RetryPlan => ({ note: { level, words } });

const retry = (waitMs: number, tally: Tally, words: string): RetryPlan => ({
  retry: { waitMs, tally },
  note: { level: 'warn', words },
});

function throttledRetry({ perMinute }: FailureHints, used: Tally): RetryPlan {
  const waitMs = draw(perMinute ? PACE.throttledPerMinute : PACE.throttled);
  const when = perMinute ? 'this minute' : 'at once';
  const words = ` refused as too many ${when}; trying again in ${wholeSeconds(waitMs)} s`;
  return retry(waitMs, { ...used, throttled: used.throttled + 1 }, words);
}

/** A provider's time-out is tried again soon, and only every second one uses up a slow retry. */
function slowRetry({ gateway, message }: FailureHints, used: Tally): RetryPlan {
  const timeouts = used.timeouts + (gateway ? 1 : 0);
  const slow = used.slow + (gateway && timeouts % 2 === 1 ? 0 : 1);
  const waitMs = gateway ? GATEWAY_RETRY_MS : RETRY_MS[used.slow];
  if (waitMs === undefined || slow > RETRY_MS.length) return {};
  const words = ` failed (${message}); retrying in ${wholeSeconds(waitMs)} s`;
  return retry(waitMs, { ...used, timeouts, slow }, words);
}

/** What an exchange does about a failed attempt. It reads only the failure's hints, never a status. */
export function retryPlan(failure: FailureHints, used: Tally, optional: boolean): RetryPlan {
  if (failure.left) return { retry: { waitMs: 0, tally: used } };
  const keyWaitMs = KEY_RETRY_MS[used.key];
  if (failure.keyRefused && keyWaitMs && !optional) {
    const words = `: Nimbla AI refused the key (401); trying again in ${wholeSeconds(keyWaitMs)} s in case it was a hiccup`;
    return retry(keyWaitMs, { ...used, key: used.key + 1 }, words);
  }
  if (failure.kind === 'setup' || failure.fatal) return {};
  if (failure.throttled && used.throttled < THROTTLE_TRIES) {
    if (!optional) return throttledRetry(failure, used);
    return giveUp('info', ' refused as too many at once; a text started on its own is not retried');
  }
  if (failure.guard) {
    return giveUp(
      'warn',
      ' held back by the content guard; not retried (the same request would be blocked again)',
    );
  }
  return slowRetry(failure, used);
}
