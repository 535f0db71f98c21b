/*
 * Feeds measure() made-up widget rectangles and checks where it puts the app's icon slot, the
 * phone's outline and the close button. The helpers lay icons out row by row from the left, and
 * sight() supplies an ordinary home screen, so a case states only what differs from it. The last
 * table holds layouts that must be refused.
 */
import { describe, expect, it } from 'vitest';
import type { Widget } from '../../../core/commands/ui';
import { scaled } from '../rect';
import { measure, type Sight } from './grid';

const COLUMNS = [1492, 1572, 1652, 1732];

const row = (y: number, count: number): Widget[] =>
  COLUMNS.slice(0, count).map((x) => ({ ref: `Phone/App_${x}_${y}/BW_Button`, rect: [x, y, 56, 56] }));

const dock = row(838, 4);
/**
 * Seven icons above a dock of four. The second row lacks its fourth icon, so the first free cell
 * is [1732, 528].
 */
const home = [...row(428, 4), ...row(528, 3), ...dock];
const fullRows = (...ys: number[]) => ys.flatMap((y) => row(y, 4));
const sight = (changes: Partial<Sight>): Sight => ({
  buttons: home,
  apps: home,
  sw: 1920,
  iconShift: 0,
  ...changes,
});

describe('measuring the phone', () => {
  // The columns are 80 apart and the icons 56 wide; the gap of 24 times 1.15 rounds to a margin of
  // 28, hence the left edge at 1492 - 28 = 1464.
  it('finds the slot, the phone and its close button from the icons alone', () => {
    expect(measure(sight({})).found).toMatchObject({
      home: true,
      size: 56,
      slot: [1732, 528],
      rect: [1464, 158, 352, 760],
      xRect: [1786, 150, 40, 40],
    });
  });

  // Without app widgets there are no free cells to choose from, so the slot is counted on from the
  // last icon.
  it('finds the same places, twice as large, in a window twice as wide', () => {
    const buttons = home.map(({ ref, rect }) => ({ ref, rect: rect && scaled(rect, 2) }));
    expect(measure(sight({ buttons, apps: null, sw: 3840 })).found.slot).toEqual([3464, 1056]);
  });

  const otherMod: Widget = { ref: 'Phone/BW_WBP_Other', rect: [1728, 524, 64, 84] };
  const native: Widget = { ref: 'Phone/BW_WBP_SocialEvent/BW_Button', rect: [1568, 628, 64, 56] };
  // Row 728 is the last that fits: 728 + 1.45 * 56 = 809.2 stays above the dock at 838, while 828
  // would not.
  const oneLeft = [...fullRows(428, 528, 628), ...row(728, 3), ...dock];
  const twoLeft = [...fullRows(428, 528, 628), ...row(728, 2), ...dock];

  it.each<[string, Partial<Sight>, number[] | null]>([
    ["passes another mod's icon", { apps: [...home, otherMod] }, [1492, 628]],
    ['takes no label strip for an icon', { apps: [...home, { rect: [1732, 550, 56, 14] }] }, [1732, 528]],
    ['moves over by the setting', { iconShift: 2 }, [1572, 628]],
    ['moves over by three at most', { iconShift: 9 }, [1652, 628]],
    ['keeps to the last free cell', { buttons: oneLeft, apps: oneLeft, iconShift: 2 }, [1732, 728]],
    ['unread, moves over as far as fits', { buttons: twoLeft, apps: null, iconShift: 3 }, [1732, 728]],
    ['has none on a full phone', { buttons: [...fullRows(428, 528, 628, 728), ...dock] }, null],
    [
      "sits on the Lua half's icon whatever the setting",
      { buttons: [...home, native], iconShift: 3 },
      [1572, 628],
    ],
  ])('the slot %s', (_, changes, slot) => {
    expect(measure(sight(changes)).found).toMatchObject({ home: true, slot });
  });

  // Five icons are one too few, two rows 2 pixels apart both count as dock, and 100 by 44 is not
  // square enough for an icon.
  it.each<[string, Widget[]]>([
    ['five icons', [...row(428, 1), ...dock]],
    ['a dock alone', [...dock, ...row(840, 4)]],
    ['wide buttons', home.map(({ ref }, i) => ({ ref, rect: [1492, 300 + i * 50, 100, 44] }))],
  ])('%s are no home screen, and move nothing', (_, buttons) => {
    expect(measure(sight({ buttons })).found).toEqual({ home: false, native: null });
  });
});
