/*
 * Checks stateOf around its limits: 4001 ms is just slow, and a refused key still counts as up.
 */
import { expect, it } from 'vitest';
import { stateOf } from './answering';

it.each([
  [{ ok: true, status: 200 }, 4001, 'slow'],
  [{ ok: false, status: 401 }, 9000, 'up'],
  [{ ok: false, status: 502 }, 10, 'down'],
  [{ ok: false }, 15_000, 'down'],
])('takes %j after %i ms as %s', (list, ms, state) => {
  expect(stateOf(list, ms)).toBe(state);
});
