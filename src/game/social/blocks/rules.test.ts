/*
 * Pins the day arithmetic and the wording of the block rules with plain records, without a host or
 * a clock.
 */
import { expect, it } from 'vitest';
import type { Block } from '../../../core/records/conversation';
import { askFor, bringBack, changesSince, isDue, nextLook, type Snapshot } from './rules';

/**
 * The rules under test never read by, so one fixed blocker serves all cases.
 */
const blockWith = (fields: Partial<Block>): Block => ({ by: '10', ...fields });

// Without nextDay, day 10 gives 10 + 2 = 12, and without either day the block never comes due. The
// last row needs the explicit null check, since null >= 0 is true in JavaScript.
it.each<[Partial<Block>, number | null, boolean]>([
  [{ day: 10, nextDay: 13 }, 12, false],
  [{ day: 10, nextDay: 13 }, 13, true],
  [{ day: 10, nextDay: 13, checkedDay: 14 }, 14, false],
  [{ day: 10 }, 12, true],
  [{}, 9000, false],
  [{ day: 0, nextDay: 0 }, null, false],
])('a block %o is due on day %s: %s', (block, today, due) => {
  expect(isDue(blockWith(block), today)).toBe(due);
});

// In the first two rows the latest mark, 18, is 7 days ahead, so 20 becomes 13 and 19 becomes 12.
// A day already past stays as it is.
it.each<[string, Partial<Block>, Partial<Block>]>([
  ['set later on', { day: 18, checkedDay: 18, nextDay: 20 }, { day: 11, checkedDay: 11, nextDay: 13 }],
  ['kept later on', { day: 9, checkedDay: 18, nextDay: 19 }, { day: 9, checkedDay: 11, nextDay: 12 }],
  ['of earlier', { day: 9, checkedDay: 10, nextDay: 19 }, { day: 9, checkedDay: 10, nextDay: 19 }],
])('back on day 11, a block %s holds as long as it had left', (_, marks, held) => {
  const block = blockWith(marks);
  bringBack(block, 11);
  expect(block).toEqual(blockWith(held));
});

// A rise of 3 counts and 2.9 does not. An empty mem is still a baseline, whereas a missing one
// gives nothing to compare.
it.each<[Partial<Block>, Snapshot, number]>([
  [{ rel: 12, mem: '' }, { rel: 15, mem: 'a picnic' }, 2],
  [{ rel: 12, mem: 'a picnic' }, { rel: 14.9, mem: 'a picnic' }, 0],
  [{ rel: 12, mem: 'a picnic' }, { mem: '' }, 0],
  [{}, { rel: 99, mem: 'a picnic' }, 0],
])('from %o to %o they made up in %i ways', (block, now, ways) => {
  expect(changesSince(blockWith(block), now)).toHaveLength(ways);
});

// Kept on day 11 for 4 days would mean 15, but a due day still ahead, 12, wins.
it.each([
  [13, 1, 12],
  [12, 4, 12],
  [11, 4, 15],
])('a block due on day %i, kept on day 11 for %i days, is due on day %i', (nextDay, again, due) => {
  expect(nextLook(blockWith({ nextDay }), 11, again)).toBe(due);
});

it.each<[Partial<Block>, string[], string, string]>([
  [
    { day: 8, why: 'rude' },
    [],
    '3 days ago, because: rude',
    '3 days have passed, and nothing else has happened between you.',
  ],
  [{ day: 10 }, ['a', 'b'], 'yesterday', 'a; b.'],
  [{}, ['a'], 'a while ago', 'a.'],
])('tells the AI of a block %o', (block, happened, since, changes) => {
  expect(askFor(blockWith(block), happened, 11)).toEqual({ since, changes });
});
