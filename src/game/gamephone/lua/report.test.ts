/*
 * Checks how one sample line is parsed, placed and judged, with both times passed in so that no
 * clock is needed.
 */
import { expect, it } from 'vitest';
import { parseReport, placesIn, whyUnused } from './report';

const LINE = '1,1,100,200,64,56,90,120,300,600,1,0,7';

it('turns a report into the places on the phone', () => {
  const report = parseReport(`${LINE},99`, 0);
  expect(report).toMatchObject({ open: true, home: true, steady: true, taps: 0, tick: 7 });
  expect(report && placesIn(report)).toEqual({
    native: [100, 200, 64, 56],
    size: 56,
    slot: [104, 200],
    rect: [90, 120, 300, 600],
    xRect: [360, 112, 40, 40],
  });
});

// `replace` changes the first match only, so '90' is the screen's x: 1716 + 300 = 2016 is exactly
// 1.05 × 1920 and passes, 2017 does not. Bare commas parse as zeros, hence a phone put away.
it.each([
  [LINE, 3999, ''],
  [LINE, 4000, 'the Lua report is 4 s old'],
  [LINE.slice(2), 0, 'no report from the Lua half yet'],
  [LINE.replace('64', 'x'), 0, 'no report from the Lua half yet'],
  [',,,,,,,,,,,,', 0, 'the Lua half says the phone is put away'],
  [LINE.replace('64', '0'), 0, 'the icon has no size'],
  [LINE.replace('90', '1716'), 0, ''],
  [LINE.replace('90', '1717'), 0, 'the phone runs past the window edge (2017 > 1920)'],
])('"%s" after %i ms: %s', (line, age, why) => {
  expect(whyUnused(parseReport(line, 0), 1920, age)).toBe(why);
});
