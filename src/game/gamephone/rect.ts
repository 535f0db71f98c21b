/** In the game window's screen pixels unless its holder says view pixels. */
export type Rect = readonly [x: number, y: number, width: number, height: number];
export type Point = readonly [x: number, y: number];

/**
 * Checks types only: extra items, negative sizes and NaN pass.
 */
export const isRect = (value: unknown): value is Rect =>
  Array.isArray(value) && value.length >= 4 && value.every((n) => typeof n === 'number');

export const rightOf = ([x, , width]: Rect): number => x + width;
export const bottomOf = ([, y, , height]: Rect): number => y + height;
export const centreOf = ([x, y, width, height]: Rect): Point => [x + width / 2, y + height / 2];

const each = ([x, y, w, h]: Rect, change: (n: number) => number): Rect => [
  change(x),
  change(y),
  change(w),
  change(h),
];

export const scaled = (rect: Rect, factor: number): Rect => each(rect, (n) => n * factor);
/**
 * Position and size are rounded apart, so an edge can shift: x 10.4 with width 20.4 ends at 30,
 * though 30.8 rounds to 31.
 */
export const rounded = (rect: Rect): Rect => each(rect, Math.round);

/**
 * Keeps the centre: [100, 200, 64, 56] grown by 10 is [90, 190, 84, 76].
 */
export const grown = ([x, y, w, h]: Rect, by: number): Rect => [x - by, y - by, w + 2 * by, h + 2 * by];

/** The smallest rectangle that holds both. */
export function union(a: Rect, b: Rect): Rect {
  const x = Math.min(a[0], b[0]);
  const y = Math.min(a[1], b[1]);
  // The size runs from the new corner to the furthest edges: [0, 0, 10, 10] and [20, 5, 10, 10]
  // give [0, 0, 30, 15].
  return [x, y, Math.max(rightOf(a), rightOf(b)) - x, Math.max(bottomOf(a), bottomOf(b)) - y];
}

/** Edges included. */
export const holds = (rect: Rect, [x, y]: Point): boolean =>
  x >= rect[0] && x <= rightOf(rect) && y >= rect[1] && y <= bottomOf(rect);

/** Each of the four numbers agrees within `px`. */
export function near(a: Rect | null | undefined, b: Rect | null | undefined, px: number): boolean {
  // Two missing rectangles do not agree either, so a phone with no earlier place to compare is not
  // taken as unmoved.
  if (!a || !b) return false;
  return ([0, 1, 2, 3] as const).every((i) => Math.abs(a[i] - b[i]) <= px);
}
