/*
 * Gives plainWaits one line of script at a time: only a comparison with a side that itself starts
 * with `Date.now() -` counts, so the subtraction inside `clamp()` passes.
 */
import { expect, it } from 'vitest';
import { plainWaits } from './time-marks';

it.each([
  ['if (busy || Date.now() - asked.at < GAP_MS) go();', 1],
  ['const due = GAP_MS <= Date.now() - Math.max(a, b);', 1],
  ["const clear = () => log.info('done', { ms: Date.now() - at, more: a < b });", 0],
  ['const progress = clamp((Date.now() - startedAt) / ms, 0, 1);', 0],
  ['if (msSince(asked.at) < GAP_MS) go();', 0],
])('in %j finds %i', (code, found) => expect(plainWaits({ 'game/a.ts': code })).toHaveLength(found));
