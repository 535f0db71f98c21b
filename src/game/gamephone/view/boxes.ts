import { bottomOf, grown, type Point, type Rect, rightOf, rounded, scaled, union } from '../rect';
import { BASE_WIDTH } from '../state';
import { ICON_AND_LABEL } from '../window/grid';

/** The width that the screens are made for; at any other the panel is drawn scaled. */
const PANEL_W = 352;
const PANEL_W_SLACK = 0.03;
/** Screen pixels above and to the right of the icon, for its badge. */
const TILE_PAD = 8;

// In screen pixels of the base window.
export const USUAL_AREA: Rect = [1464, 158, PANEL_W, 760];
const BANNER_W = 380;
const BANNER_TOP = 14;
const BANNER_INSET = 8;
const BANNER_UNDER_CORNER = 6;
const BANNER_UNDER_STATUS_BAR = 36;

// In view pixels.
const BANNER_MAX_H = 110;
const BANNER_SHADOW = 24;
const CORNER_SHADOW = 12;

interface Display {
  sw: number;
  scale: number;
}

export type Subject =
  | { mode: 'none' }
  | { mode: 'tile'; slot: Point; size: number }
  | { mode: 'panel'; rect: Rect; corner: Rect; sliding: boolean };

/** In view pixels: the visible box on the screen, everything else from that box's corner. */
export interface Boxes {
  box: Rect | null;
  tile?: Rect;
  /** The panel is laid out in `rect` and drawn `k` times as large. */
  panel?: { rect: Rect; k: number; corner: Rect };
  banner?: Rect;
}

/** Where a banner goes: inside the top of the phone, or at the top of the screen with `phone` put away. */
export function bannerRect(
  { sw, scale }: Display,
  phone: { area: Rect | null; corner: Rect | null } | null,
): Rect {
  const k = sw / BASE_WIDTH;
  const height = BANNER_MAX_H / scale;
  if (!phone) return [(sw - BANNER_W * k) / 2, BANNER_TOP * k, BANNER_W * k, height];
  const [x, y, width] = phone.area ?? scaled(USUAL_AREA, k);
  const inset = BANNER_INSET * k;
  const top = phone.corner
    ? Math.max(y + inset, bottomOf(phone.corner) + BANNER_UNDER_CORNER * k)
    : y + BANNER_UNDER_STATUS_BAR * k;
  return [x + inset, top, width - 2 * inset, height];
}

const tileRect = ([x, y]: Point, size: number): Rect => [x, y, size, Math.round(ICON_AND_LABEL * size)];

function visibleBox(subject: Subject, banner: Rect | null, { sw, scale }: Display): Rect | null {
  if (subject.mode === 'panel') {
    const box = union(subject.rect, grown(subject.corner, CORNER_SHADOW / scale));
    return subject.sliding ? [box[0], box[1], Math.max(rightOf(box), sw) - box[0], box[3]] : box;
  }
  const bannerBox = banner && grown(banner, BANNER_SHADOW / scale);
  if (subject.mode === 'none') return bannerBox;
  const [x, y, width, height] = tileRect(subject.slot, subject.size);
  const tileBox: Rect = [x, y - TILE_PAD, width + TILE_PAD, height + TILE_PAD];
  return bannerBox ? union(tileBox, bannerBox) : tileBox;
}

function panelBoxes([x, y, width, height]: Rect, corner: Rect): Boxes['panel'] {
  const k = Math.abs(width / PANEL_W - 1) <= PANEL_W_SLACK ? 1 : width / PANEL_W;
  return { rect: [x, y, width / k, height / k], k, corner };
}

/**
 * The game draws the view, and gives it clicks, only inside one box, and a click outside its phone puts the
 * phone away. So the box is never larger than what shows.
 */
export function boxesFor(subject: Subject, banner: Rect | null, display: Display): Boxes {
  const box = visibleBox(subject, banner, display);
  if (!box) return { box };
  const inBox = ([x, y, w, h]: Rect) => scaled([x - box[0], y - box[1], w, h], display.scale);
  return {
    box: rounded(scaled(box, display.scale)),
    ...(banner && { banner: inBox(banner) }),
    ...(subject.mode === 'tile' && { tile: inBox(tileRect(subject.slot, subject.size)) }),
    ...(subject.mode === 'panel' && { panel: panelBoxes(inBox(subject.rect), inBox(subject.corner)) }),
  };
}
