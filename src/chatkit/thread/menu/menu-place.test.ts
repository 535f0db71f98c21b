/*
 * Checks the menu geometry with fixed sizes: first the vertical places of bar, copy and card, then
 * the side and insets.
 */
import { expect, it } from 'vitest';
import { menuPlaces } from './menu-place';

const sizes = {
  host: { width: 352, height: 760 },
  bar: { width: 260, height: 44 },
  card: { width: 200, height: 132 },
};

// Near the top, the bar would start at 20 - 8 - 44 = -32, so everything moves down by 44.
it.each([
  ['in the middle', 300, 340, { bar: 248, copy: 300, card: 348 }],
  ['near the bottom', 660, 700, { bar: 468, copy: 660, card: 520 }],
  ['near the top', 20, 320, { bar: 12, copy: 64, card: 372 }],
  ['that only just leaves room below', 20, 600, { bar: 12, copy: 64, card: 616 }],
  ['taller than the host', -200, 900, { bar: 12, copy: 204, card: 64 }],
])('keeps the menu of a bubble %s in view', (_, top, bottom, tops) => {
  const { bar, card, copyTop } = menuPlaces({
    ...sizes,
    mine: false,
    bubble: { left: 14, right: 200, top, bottom },
  });
  expect({ bar: bar.top, copy: copyTop, card: card.top }).toEqual(tops);
});

// In the last row the bar stops at 352 - 260 - 12 = 80, while the narrower card keeps the bubble's
// 120.
it.each([
  [true, 100, 338, 'right', 14, 14],
  [false, 2, 100, 'left', 12, 12],
  [false, 120, 200, 'left', 80, 120],
])('lines up with the outer edge (mine: %s, from %i)', (mine, left, right, ...expected) => {
  const { side, bar, card } = menuPlaces({ ...sizes, mine, bubble: { left, right, top: 300, bottom: 340 } });
  expect([side, bar.inset, card.inset]).toEqual(expected);
});
