import { device } from '../../../core/host-env';
import { isRect, near, type Rect, rounded } from '../rect';
import { game } from '../state';

/** Where the phone last stood still, so that the panel can come in there without it. */
export interface Spot {
  sw: number;
  rect: Rect;
  xRect: Rect;
}

/** Where the tile last was, in view pixels, so that a press before it shows is not lost. */
interface TilePlace {
  sw: number;
  r: Rect;
}

const SPOT_KEY = 'hc_spot';
const TILE_KEY = 'hc_tile';

const kept = {
  spot: null as Partial<Spot> | null,
  tile: null as Partial<TilePlace> | null,
  tileThisRun: null as Rect | null,
};

export function loadPlaces(): void {
  kept.spot = device.getJson<Spot>(SPOT_KEY);
  kept.tile = device.getJson<TilePlace>(TILE_KEY);
}

/** Null when it was taken at another window width. */
export function savedSpot(): Spot | null {
  const { sw, rect, xRect } = kept.spot ?? {};
  return sw === game.sw && isRect(rect) && isRect(xRect) ? { sw, rect, xRect } : null;
}

export function saveSpot(): void {
  const { sw, rect } = game;
  if (!rect) return;
  const xRect = game.xRect ?? rect;
  const saved = savedSpot();
  if (near(saved?.rect, rect, 1) && near(saved?.xRect, xRect, 1)) return;
  kept.spot = { sw, rect, xRect };
  device.setJson(SPOT_KEY, kept.spot);
}

function savedTile(): Rect | null {
  return kept.tile?.sw === game.sw && isRect(kept.tile.r) ? kept.tile.r : null;
}

export function rememberTile(box: Rect): void {
  kept.tileThisRun = box;
  const r = rounded(box);
  if (near(savedTile(), r, 0)) return;
  kept.tile = { sw: game.sw, r };
  device.setJson(TILE_KEY, kept.tile);
}

export const tileWhere = (): Rect | null => kept.tileThisRun ?? savedTile();
