/*
 * Pins time wording and service states at their edges.
 */
import { expect, it } from 'vitest';
import { stateOf, timeLeft } from './status';

// Part minutes round up: 3541 s is just over 59 minutes, so 60.
it.each([
  [0, '1 min'],
  [3540, '59 min'],
  [3541, '1 h'],
  [5400, '1 h 30 min'],
])('counts %i s of the message limit as %s', (seconds, words) => {
  expect(timeLeft(seconds)).toBe(words);
});

// 4001 ms is just past the slow mark; a 401 is "up" however late.
it.each([
  [{ ok: true, status: 200 }, 4001, 'slow'],
  [{ ok: false, status: 401 }, 9000, 'up'],
  [{ ok: false, status: 502 }, 10, 'down'],
  [{ ok: false }, 15_000, 'down'],
])('takes %j after %i ms as %s', (list, ms, state) => {
  expect(stateOf(list, ms)).toBe(state);
});
