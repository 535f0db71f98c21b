/** Which part of a picture shows in a square. */

import { clamp } from '../../core/basics/numbers';
import type { Crop } from '../../core/brain/mod/photos';

const CROP_ZOOM_MAX = 4;
const PICK_ZOOM_MAX = 5;
const VIEW_MAX_PX = 320;
const VIEW_MARGINS_PX = 72;

export interface Size {
  width: number;
  height: number;
}

/** A picture behind a square whose side is `view`. Its offset is in the square's pixels. */
export interface Placed extends Size {
  view: number;
  scale: number;
  left: number;
  top: number;
}

export const viewSide = ({ width, height }: Size): number =>
  Math.min(VIEW_MAX_PX, Math.floor(Math.min(width, height) - VIEW_MARGINS_PX));

/** At this scale the picture just covers the square. */
export const leastScale = ({ width, height, view }: Size & { view: number }): number =>
  view / Math.min(width, height);

/** As near to that offset as leaves no corner empty. */
export function movedTo(placed: Placed, left: number, top: number): Placed {
  const { view, width, height, scale } = placed;
  return { ...placed, left: clamp(left, view - width * scale, 0), top: clamp(top, view - height * scale, 0) };
}

/** The part that the game's crop names, by the game's own sums; without one, the middle. */
export function cropped({ width, height }: Size, view: number, crop?: Partial<Crop> | null): Placed {
  const scale = leastScale({ width, height, view }) * clamp(Number(crop?.z) || 1, 1, CROP_ZOOM_MAX);
  const offset = (length: number, middle?: number) =>
    view / 2 - (Number.isFinite(middle) ? Number(middle) : 0.5) * length * scale;
  const placed = { width, height, view, scale, left: 0, top: 0 };
  return movedTo(placed, offset(width, crop?.x), offset(height, crop?.y));
}

/** What lies under the middle of the square stays there. */
export function zoomedTo(placed: Placed, wanted: number): Placed {
  const least = leastScale(placed);
  const scale = clamp(wanted, least, least * PICK_ZOOM_MAX);
  const middle = placed.view / 2;
  const offset = (old: number) => middle - ((middle - old) / placed.scale) * scale;
  return movedTo({ ...placed, scale }, offset(placed.left), offset(placed.top));
}
