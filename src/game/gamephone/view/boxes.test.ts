/*
 * Checks the geometry that turns what is shown, with or without a banner, into the box the game
 * draws and the places of the parts inside it. The tables work on a screen 1920 wide at scale 1,
 * where screen and view pixels agree; one case halves the scale to tell them apart.
 */
import { describe, expect, it } from 'vitest';
import { type Rect, scaled } from '../rect';
import { bannerRect, boxesFor, type Subject } from './boxes';

const FULL_HD = { sw: 1920, scale: 1 };
const AREA: Rect = [1464, 158, 352, 760];
const CORNER: Rect = [1786, 150, 40, 40];
const PANEL = { mode: 'panel', rect: AREA, corner: CORNER, sliding: false } as const;
const TILE = { mode: 'tile', slot: [1732, 528], size: 56 } as const;

describe('the visible box', () => {
  // The corner's shadow sets the panel's box: 150 - 12 = 138, and 1786 + 40 + 12 - 1464 = 374.
  it.each<[string, Subject, Rect | null, Rect | null]>([
    ['is gone with nothing to show', { mode: 'none' }, null, null],
    ['is the tile and its badge', TILE, null, [1732, 520, 64, 89]],
    ['is the panel and its back button', PANEL, null, [1464, 138, 374, 780]],
    ['reaches the edge during a slide', { ...PANEL, sliding: true }, null, [1464, 138, 456, 780]],
    ['is a banner and its shadow', { mode: 'none' }, [770, 14, 380, 110], [746, -10, 428, 158]],
    ['spans tile and banner', TILE, [1472, 196, 336, 110], [1448, 172, 384, 437]],
    ['does not grow for a banner in the panel', PANEL, [1472, 196, 336, 110], [1464, 138, 374, 780]],
  ])('%s', (_, subject, banner, box) => {
    expect(boxesFor(subject, banner, FULL_HD).box).toEqual(box);
  });

  // The 8 pixels above the icon become 4, so the tile starts at 4 inside its box.
  it('is in view pixels', () => {
    const boxes = boxesFor({ mode: 'tile', slot: [3000, 800], size: 112 }, null, { sw: 3840, scale: 0.5 });
    expect(boxes).toEqual({ box: [1500, 396, 60, 85], tile: [0, 4, 56, 81] });
  });
});

// Within 3 percent the layout stretches, 352 * 1.02 = 359; beyond that it stays 352 and is drawn
// scaled.
it.each([
  [1.02, 1, 359],
  [0.8, 0.8, 352],
])('a phone %s times the usual size is drawn at %s and laid out %i wide', (size, k, width) => {
  const { panel } = boxesFor({ ...PANEL, rect: scaled(AREA, size) }, null, FULL_HD);
  expect(panel?.k).toBeCloseTo(k);
  expect(panel?.rect[2]).toBeCloseTo(width, 0);
});

// Under the button the top is 190 + 6 = 196, without one 158 + 36 = 194.
it.each<[string, Parameters<typeof bannerRect>[1], Rect]>([
  ['top of the screen', null, [770, 14, 380, 110]],
  ['phone, under its corner button', { area: AREA, corner: CORNER }, [1472, 196, 336, 110]],
  ['usual place of a phone not yet measured', { area: null, corner: null }, [1472, 194, 336, 110]],
])('a banner goes to the %s', (_, phone, rect) => {
  expect(bannerRect(FULL_HD, phone)).toEqual(rect);
});
