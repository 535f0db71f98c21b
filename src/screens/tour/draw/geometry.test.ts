/*
 * Checks the tour's measuring with plain objects that have just a rect and children, so no real
 * page is needed.
 */
import { expect, it } from 'vitest';
import { cardPlace, holeAround, litRect, type Measured, scrollNeeded } from './geometry';

const rect = (top: number, height: number) => ({ left: 10, top, width: 300, height });
const thing = (top: number, height: number, ...children: Measured[]): Measured => ({
  getBoundingClientRect: () => rect(top, height),
  children,
});

// In a panel of 600 a tall thing is lit for at most 240. In the list the empty child is skipped,
// the second row reaches exactly 240 and is still lit, and the last would reach 241.
it.each([
  ['half the panel', thing(0, 300), rect(0, 300)],
  ['a tall block', thing(20, 500), rect(20, 240)],
  ['a list', thing(0, 500, thing(0, 0), thing(10, 100), thing(110, 140), thing(250, 1)), rect(10, 240)],
  ['a list in a list', thing(0, 900, thing(5, 400, thing(9, 200), thing(209, 190))), rect(9, 200)],
])('lights the right part of %s in a panel of 600', (_, target, lit) => {
  expect(litRect(target, false, 600)).toEqual(lit);
});

it('cuts the hole to a panel that is drawn at twice its size', () => {
  const panel = {
    onScreen: { left: 30, top: 100, width: 704, height: 1520 },
    width: 352,
    height: 760,
    scale: 2,
  };
  // The left edge, (10 - 30) / 2 = -10, is cut to 0, which leaves 140 of the width of 150. The top
  // is (1520 - 100) / 2 = 710, which leaves 50 down to the panel's end at 760.
  expect(holeAround(rect(1520, 400), 60, panel)).toEqual({ x: 0, y: 710, w: 140, h: 50, r: 40 });
  expect(holeAround(rect(2000, 40), Number.NaN, panel)).toMatchObject({ h: 0, r: 18 });
});

it.each([
  ['in view', rect(300, 100), 0],
  ['under the edge', rect(1100, 100), 325],
  ['tall', rect(300, 600), 92],
])('scrolls to a target that is %s', (_, target, by) => {
  expect(scrollNeeded(target, rect(100, 800), 2)).toBe(by);
});

// With no card height, 158 must be free below: the first hole leaves 760 - 550 - 34 = 176. In the
// fifth case the card goes on top, at 197 - 170 - 8 = 19.
it.each([
  [{ y: 450, h: 100 }, { bottom: 34 }],
  [{ y: 600, h: 60 }, { top: 64 }],
  [{ y: 200, h: 500 }, { top: 64 }],
  [{ y: 0, h: 760 }, { bottom: 34 }],
  [{ y: 197, h: 312 }, { top: 19 }, 170, 640],
  [null, { top: 295 }],
])('puts the card clear of %o', (hole, place, cardHeight = 0, panelHeight = 760) => {
  expect(cardPlace(hole && { x: 0, w: 300, r: 18, ...hole }, cardHeight, panelHeight)).toEqual(place);
});
