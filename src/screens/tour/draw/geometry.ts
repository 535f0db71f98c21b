/** Where the light and the card go. */

export type Rect = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>;

/** The lit part in the tour's own pixels, with its corner radius. */
export interface Hole {
  x: number;
  y: number;
  w: number;
  h: number;
  r: number;
}

/** The tour's box on the screen, its own size, and the scale at which the game draws it. */
export interface Panel {
  onScreen: Rect;
  width: number;
  height: number;
  scale: number;
}

/** An element, as far as it is measured. */
export interface Measured {
  getBoundingClientRect(): Rect;
  children: ArrayLike<Measured>;
}

/** As shares of the height: what counts as tall, and how much of a tall thing is lit. */
const TALL = 0.5;
const LIT_OF_TALL = 0.4;
const SCROLL_MARGIN = 8;
const RADIUS = { usual: 18, most: 40 };
const CARD = { fromBottom: 34, fromTop: 64, leastTop: 8, leastHeight: 150, spare: 8 };
const CENTRED = { assumedHeight: 170, leastTop: 40 };

const bottomOf = ({ top, height }: Rect): number => top + height;

export function hasSize(element: Measured): boolean {
  const { width, height } = element.getBoundingClientRect();
  return width > 0 && height > 0;
}

/** Of a tall list only the first few rows are lit. */
export function litRect(element: Measured, whole: boolean, panelHeight: number): Rect {
  const { left, top, width, height } = element.getBoundingClientRect();
  if (whole || height <= panelHeight * TALL) return { left, top, width, height };
  const limit = panelHeight * LIT_OF_TALL;
  const [first, ...others] = Array.from(element.children).filter(hasSize);
  if (!first) return { left, top, width, height: limit };
  const firstRow = first.getBoundingClientRect();
  if (firstRow.height > limit) return litRect(first, false, panelHeight);
  let lit = firstRow.height;
  for (const row of others) {
    const reach = bottomOf(row.getBoundingClientRect()) - firstRow.top;
    if (reach > limit) break;
    lit = reach;
  }
  return { left, top: firstRow.top, width, height: lit };
}

/** How far to scroll the area, in its own pixels, to have the target in view. */
export function scrollNeeded(target: Rect, area: Rect, scale: number): number {
  const above = (target.top - area.top) / scale;
  const below = (bottomOf(area) - bottomOf(target)) / scale;
  if (target.height > area.height * TALL) return above - SCROLL_MARGIN;
  return Math.min(above, below) < SCROLL_MARGIN ? (above - below) / 2 : 0;
}

/** The hole around a part of the screen, cut to the panel. It follows the target's own corners, if it has any. */
export function holeAround(lit: Rect, radius: number, { onScreen, width, height, scale }: Panel): Hole {
  const left = (lit.left - onScreen.left) / scale;
  const top = (lit.top - onScreen.top) / scale;
  const [x, y] = [Math.max(0, left), Math.max(0, top)];
  return {
    x,
    y,
    w: Math.max(0, Math.min(width, left + lit.width / scale) - x),
    h: Math.max(0, Math.min(height, top + lit.height / scale) - y),
    r: radius > 0 ? Math.min(radius, RADIUS.most) : RADIUS.usual,
  };
}

export const middleOf = ({ x, y, w, h, r }: Hole): Hole => ({ x: x + w / 2, y: y + h / 2, w: 0, h: 0, r });

export const sameHole = (a: Hole, b: Hole): boolean =>
  (['x', 'y', 'w', 'h'] as const).every((side) => Math.abs(a[side] - b[side]) < 1);

export function between(from: Hole, to: Hole, k: number): Hole {
  const at = (name: keyof Hole) => from[name] + (to[name] - from[name]) * k;
  return { x: at('x'), y: at('y'), w: at('w'), h: at('h'), r: at('r') };
}

/** Opposite the hole, or without one in the middle. The card is tied to one edge and keeps its own height. */
export function cardPlace(
  hole: Hole | null,
  cardHeight: number,
  panelHeight: number,
): { top?: number; bottom?: number } {
  if (!hole)
    return { top: Math.max(CENTRED.leastTop, (panelHeight - (cardHeight || CENTRED.assumedHeight)) / 2) };
  const needed = Math.max(cardHeight, CARD.leastHeight) + CARD.spare;
  const below = panelHeight - (hole.y + hole.h) - CARD.fromBottom;
  const above = hole.y - CARD.fromTop;
  if (below >= needed || below >= above) return { bottom: CARD.fromBottom };
  // On a low screen it moves up over the header before it covers what it explains.
  return { top: Math.max(CARD.leastTop, Math.min(CARD.fromTop, hole.y - cardHeight - CARD.spare)) };
}

/** Equal for two layouts that would look the same. */
export function signatureOf(hole: Hole | null, { width, height }: Panel, step: number): string {
  const { x = 0, y = 0, w = 0, h = 0 } = hole ?? {};
  return [hole ? 1 : 0, x, y, w, h, width, height, step].map(Math.round).join();
}
