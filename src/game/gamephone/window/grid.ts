import { clamp } from '../../../core/basics/numbers';
import type { Widget } from '../../../core/commands/ui';
import { centreOf, isRect, type Point, type Rect, rightOf } from '../rect';
import { BASE_WIDTH, type GamePhone } from '../state';

/** The game's own icon slot that the Lua half turns into the app's icon. */
const NATIVE_ICON = /(^|\/)BW_WBP_SocialEvent\/BW_Button$/;
const CLOSE_BUTTON = /CloseButton/;
const NOT_AN_APP = /CloseButton|BW_WBP_SocialEvent/;

const FEWEST_ICONS = 6;
const MOST_ROWS = 14;
const MOST_SHIFT = 3;
/** Pixels by which icons of one row, and of the dock, may differ in height. */
const ROW_SLACK = 10;
const DOCK_SLACK = 20;

// The phone's proportions, in icon sizes.
export const ICON_AND_LABEL = 1.45;
const USUAL_STEP = 1.6;
const USUAL_GAP = 0.43;
const ABOVE_FIRST_ROW = 4.82;

interface Grid {
  icons: Rect[];
  columns: number[];
  size: number;
  firstY: number;
  rowStep: number;
  lastRow: { y: number; count: number };
  dockY: number;
  /** The dock's first icon, which the phone's lower edge is measured from. */
  dockTop: number;
}

interface Cell {
  at: Point;
  row: number;
  col: number;
}

export interface Sight {
  /** The phone's buttons. */
  buttons: Widget[];
  /** Every app widget, other mods' too; null when they could not be read. */
  apps: Widget[] | null;
  sw: number;
  /** The player's "move the icon over" setting. */
  iconShift: unknown;
}

export interface Measurement {
  found: Partial<GamePhone> & { home: boolean };
  /** Null without a home screen or without the app widgets. */
  free: { cells: Cell[]; chosen?: Cell } | null;
}

const rectsOf = (widgets: Widget[], wanted: (path: string) => boolean): Rect[] =>
  widgets.flatMap(({ ref, rect }) => (isRect(rect) && wanted(String(ref ?? '')) ? [rect] : []));

function iconsAmong(buttons: Widget[], k: number): Rect[] {
  const isIconPath = (path: string) =>
    path.endsWith('/BW_Button') && !CLOSE_BUTTON.test(path) && !NATIVE_ICON.test(path);
  return rectsOf(buttons, isIconPath).filter(
    ([, , w, h]) => Math.abs(w - h) <= 6 * Math.max(1, k) && w >= 28 * k && w <= 110 * k,
  );
}

type Row = [Rect, ...Rect[]];

function inRows(icons: Rect[]): Row[] {
  const rows: Row[] = [];
  for (const icon of [...icons].sort((a, b) => a[1] - b[1] || a[0] - b[0])) {
    const row = rows[rows.length - 1];
    if (row && icon[1] - row[0][1] <= ROW_SLACK) row.push(icon);
    else rows.push([icon]);
  }
  return rows;
}

/** Null when these icons are no home screen. */
function readGrid(all: Rect[]): Grid | null {
  if (all.length < FEWEST_ICONS) return null;
  const dockY = Math.max(...all.map(([, y]) => y));
  const inDock = ([, y]: Rect) => y >= dockY - DOCK_SLACK;
  const icons = all.filter((icon) => !inDock(icon));
  const rows = inRows(icons);
  const [first, second] = rows;
  if (!first) return null;
  const last = rows[rows.length - 1] ?? first;
  const fullest = rows.reduce((best, row) => (row.length > best.length ? row : best));
  const size = fullest[0][2];
  return {
    icons,
    columns: fullest.map(([x]) => x).sort((a, b) => a - b),
    size,
    firstY: first[0][1],
    rowStep: second ? second[0][1] - first[0][1] : Math.round(USUAL_STEP * size),
    lastRow: { y: last[0][1], count: last.length },
    dockY,
    dockTop: all.find(inDock)?.[1] ?? dockY,
  };
}

const fitsAboveDock = ({ size, dockY }: Grid, y: number): boolean => y + ICON_AND_LABEL * size < dockY;

/** Null with a single column. */
const pitchOf = ({ columns: [first, second] }: Grid): number | null =>
  first === undefined || second === undefined ? null : second - first;

/** The cells that no app stands in, in the game's own order. */
function freeCells(grid: Grid, apps: Widget[]): Cell[] {
  const { size, rowStep } = grid;
  const pitch = pitchOf(grid) ?? USUAL_STEP * size;
  // A label strip or the whole grid is no icon.
  const iconSized = (length: number) => length >= 0.5 * size && length <= 2.4 * size;
  const taken = rectsOf(apps, (path) => !NOT_AN_APP.test(path))
    .filter(([, y, w, h]) => iconSized(w) && iconSized(h) && y < grid.dockY - DOCK_SLACK)
    .concat(grid.icons)
    .map(centreOf);
  const isFree = ({ at: [x, y] }: Cell) =>
    !taken.some(
      ([tx, ty]) => Math.abs(tx - x - size / 2) < pitch / 2 && Math.abs(ty - y - size / 2) < rowStep / 2,
    );
  return Array.from({ length: MOST_ROWS }, (_, row) => grid.firstY + row * rowStep)
    .filter((y) => fitsAboveDock(grid, y))
    .flatMap((y, row) => grid.columns.map((x, col): Cell => ({ at: [x, y], row, col })))
    .filter(isFree);
}

/** Counts on from the last icon. The largest shift that fits wins, so a large setting never hides the icon. */
function slotAfterLastIcon(grid: Grid, shift: number): Point | null {
  const { columns, lastRow } = grid;
  for (let place = lastRow.count + shift; place >= lastRow.count; place--) {
    const x = columns[place % columns.length];
    const y = lastRow.y + Math.floor(place / columns.length) * grid.rowStep;
    if (x !== undefined && fitsAboveDock(grid, y)) return [x, y];
  }
  return null;
}

function phoneArea(grid: Grid): Rect {
  const { columns, size } = grid;
  const pitch = pitchOf(grid);
  const margin = Math.round((pitch === null ? USUAL_GAP * size : pitch - size) * 1.15);
  const left = Math.min(...columns) - margin;
  const right = Math.max(...columns) + size + margin;
  const top = grid.firstY - Math.round(ABOVE_FIRST_ROW * size);
  const bottom = grid.dockTop + size + Math.round(USUAL_GAP * size);
  return [left, top, right - left, bottom - top];
}

/** The game's own icon box is a little wider than its picture. */
export const slotInBox = ([x, y, width]: Rect, size: number): Point => [
  Math.round(x + (width - size) / 2),
  y,
];

/** Where the round close button sits on the phone's corner. */
export function usualCloseButton(area: Rect, size: number): Rect {
  const side = Math.round(0.72 * size);
  return [rightOf(area) - Math.round(0.54 * size), area[1] - Math.round(0.14 * size), side, side];
}

/** Finds the app's place on the game's phone from the rectangles of its widgets alone. */
export function measure({ buttons, apps, sw, iconShift }: Sight): Measurement {
  const native = rectsOf(buttons, (path) => NATIVE_ICON.test(path))[0] ?? null;
  const grid = readGrid(iconsAmong(buttons, sw / BASE_WIDTH));
  if (!grid) return { found: { home: false, native }, free: null };

  const { size } = grid;
  const shift = clamp(Math.floor(Number(iconShift)) || 0, 0, MOST_SHIFT);
  const cells = apps && freeCells(grid, apps);
  const chosen = cells?.[Math.min(shift, cells.length - 1)];
  const rect = phoneArea(grid);
  return {
    found: {
      home: true,
      native,
      size,
      slot: native ? slotInBox(native, size) : (chosen?.at ?? slotAfterLastIcon(grid, shift)),
      rect,
      xRect: rectsOf(buttons, (path) => CLOSE_BUTTON.test(path))[0] ?? usualCloseButton(rect, size),
    },
    free: cells && { cells, chosen },
  };
}
