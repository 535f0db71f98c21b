import { homeSiteId, PLACES, type PlaceKey } from '../../world/places';
import { SAVES, type SaveName } from '../../world/saves';

export type Point = [x: number, y: number];

/** Where a site is in the picture of the town, which measures 1920 by 1080. */
export interface Lot {
  siteId: string;
  /** The middle of its ground line. */
  at: Point;
  /** How many people stand side by side there. */
  abreast: number;
  /** From one of them to the next. */
  pitch: number;
}

export const STREET = ['school', 'library', 'bakery', 'cafe', 'studio', 'clinic', 'police'] as const;
export type Shop = (typeof STREET)[number];

const OPEN_AIR: Record<Exclude<PlaceKey, Shop>, Point> = { park: [400, 968], pier: [1080, 958] };
const HILL = { left: 90, right: 1250, ground: 432 };

export const shopAt = (shop: Shop): Point => [135 + 188 * STREET.indexOf(shop), 722];

export function homeLots(save: SaveName): Lot[] {
  const households = Object.keys(SAVES[save].homes);
  const step = (HILL.right - HILL.left) / (households.length - 1);
  return households.map((id, index) => ({
    siteId: homeSiteId(Number(id)),
    at: [HILL.left + step * index, HILL.ground + (index % 2) * 26],
    abreast: 2,
    pitch: 46,
  }));
}

export const lots = (save: SaveName): Lot[] => [
  ...STREET.map((shop) => ({ siteId: PLACES[shop].id, at: shopAt(shop), abreast: 4, pitch: 44 })),
  { siteId: PLACES.park.id, at: OPEN_AIR.park, abreast: 7, pitch: 68 },
  { siteId: PLACES.pier.id, at: OPEN_AIR.pier, abreast: 7, pitch: 62 },
  ...homeLots(save),
];

/** Where the `index`th of `count` people on a lot stands: in centred rows, a little out of line. */
export function standingPlace({ at: [x, y], abreast, pitch }: Lot, index: number, count: number): Point {
  const row = Math.floor(index / abreast);
  const inRow = Math.min(abreast, count - row * abreast);
  const across = (index % abreast) - (inRow - 1) / 2;
  return [x + across * pitch, y + 26 + row * 44 + (index % 2) * 6];
}
