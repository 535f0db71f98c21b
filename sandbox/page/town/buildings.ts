/*
 * Builds the houses and shops as one string of SVG and leaves placing it in the page to the
 * caller. Small helpers each produce a rectangle, a path or a window, and a building lists them in
 * painting order, later ones covering earlier ones. Inside a building x is 0 in the middle and y
 * is 0 on the ground, so anything above ground has a negative y. The finished group is then
 * shifted to its lot.
 */
import type { SaveName } from '../../world/saves';
import { homeLots, type Point, type Shop, STREET, shopAt } from './lots';

/** Shapes are drawn from the middle of the building's ground line. `--c` is their colour in daylight. */
const box = (x: number, y: number, w: number, h: number, colour: string, round = 4): string =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${round}" style="--c:${colour}"/>`;
const shape = (path: string, colour: string): string => `<path d="${path}" style="--c:${colour}"/>`;
const pane = (x: number, y: number, w: number, h: number, round = 5): string =>
  `<rect class="pane" x="${x}" y="${y}" width="${w}" height="${h}" rx="${round}"/>`;
const standing = ([x, y]: Point, shapes: string[]): string =>
  `<g transform="translate(${x} ${y})">${shapes.join('')}</g>`;

const CREAM = '#fffaf2';

/**
 * The wall's upper edge lies at y = -height, and every top measures from there.
 */
type Top = (height: number, colour: string) => string;

/**
 * On a wall 140 high the eaves run from y -134 to -142 and the ridge starts at -184. Reaching 92
 * to each side, the roof overhangs the wall, which reaches 83, by 9.
 */
const gable: Top = (h, colour) =>
  shape(`M-92 ${6 - h}q-4-4 0-8L-6 ${-h - 44}q6-3 12 0L92 ${-h - 2}q4 4 0 8z`, colour);
const cornice: Top = (h, colour) => box(-89, -h - 10, 178, 18, colour, 8);
const dome: Top = (h, colour) => shape(`M-42 ${-h}a42 44 0 0 1 84 0z`, colour) + cornice(h, colour);
/**
 * The tower comes before the gable because its foot, at 16 above the wall, lies below the ridge
 * and has to be hidden by the roof.
 */
const belfry: Top = (h, colour) =>
  box(-18, -h - 66, 36, 50, CREAM) +
  shape(`M-26 ${-h - 62}l26-26 26 26z`, colour) +
  pane(-7, -h - 58, 14, 14, 7) +
  gable(h, colour);
/**
 * Both bars centre on 29 above the wall, which makes the cross even. The cornice comes last and
 * covers the lowest 6 units of the sign.
 */
const cross: Top = (h, colour) =>
  box(-24, -h - 52, 48, 48, CREAM, 14) +
  box(-5, -h - 44, 10, 30, '#f4899f') +
  box(-15, -h - 34, 30, 10, '#f4899f') +
  cornice(h, colour);

const SHOPS: Record<Shop, { wall: string; trim: string; height: number; top: Top; awning?: true }> = {
  school: { wall: '#ffe3b8', trim: '#ee9a7c', height: 140, top: belfry },
  library: { wall: '#e3d9fb', trim: '#9d88dd', height: 146, top: dome },
  bakery: { wall: '#ffd8e4', trim: '#ec86a6', height: 140, top: gable, awning: true },
  cafe: { wall: '#fff1c9', trim: '#63bd9d', height: 152, top: cornice, awning: true },
  studio: { wall: '#ffd9c7', trim: '#e98d7f', height: 190, top: cornice },
  clinic: { wall: '#dcf4ee', trim: '#6cc0c4', height: 146, top: cross },
  police: { wall: '#d5e4fc', trim: '#7b95d8', height: 140, top: gable },
};

/**
 * Eight stripes of 22 span -88 to 88. Even ones take the shop's colour and odd ones cream, and
 * each ends in a rounded flap.
 */
const awning = (colour: string): string[] =>
  Array.from({ length: 8 }, (_, stripe) =>
    shape(`M${-88 + 22 * stripe}-70h22v12a11 9 0 0 1-22 0z`, stripe % 2 ? CREAM : colour),
  );

function shop(name: Shop): string {
  const { wall, trim, height, top, awning: shaded } = SHOPS[name];
  // Walls above 170 get a second row of upper windows. On the studio, 190 high, the rows start at
  // y -174 and -132, clear of the ground-floor windows at -54.
  const floors = height > 170 ? [16, 58] : [16];
  return standing(shopAt(name), [
    box(-83, -height, 166, height, wall),
    top(height, trim),
    ...floors.flatMap((down) => [-62, -14, 34].map((x) => pane(x, down - height, 28, 28))),
    pane(-68, -54, 42, 36),
    pane(26, -54, 42, 36),
    shape('M-16 0v-40a16 16 0 0 1 32 0V0z', trim),
    ...(shaded ? awning(trim) : []),
  ]);
}

const HOUSE_PAINT = [
  ['#fff3df', '#f0958f'],
  ['#ffe1ea', '#a590e0'],
  ['#fff8d6', '#74b9d8'],
  ['#e6eefe', '#f2ac78'],
  ['#fffaf2', '#e88bb0'],
] as const;

function house(at: Point, index: number): string {
  // The paints repeat after five houses, so index 6 looks like index 1.
  const [wall, roof] = HOUSE_PAINT[index % HOUSE_PAINT.length] ?? HOUSE_PAINT[0];
  // Indexes 1, 4, 7 and so on are the taller houses, which breaks up the row.
  const h = index % 3 === 1 ? 64 : 50;
  // The chimney is listed first so that the roof covers its foot.
  return standing(at, [
    box(14, -h - 32, 11, 26, wall, 2),
    box(-36, -h, 72, h, wall),
    shape(`M-44 ${4 - h}q-4-3 0-7L-4 ${-h - 35}q4-3 8 0L44 ${-h - 3}q4 4 0 7z`, roof),
    pane(-26, -36, 20, 20, 4),
    pane(-5, -h - 16, 10, 10),
    shape('M5 0v-25a10 10 0 0 1 20 0V0z', roof),
  ]);
}

/** The homes on the hill and the shops on the street, as SVG. */
export const buildings = (save: SaveName): string =>
  [...homeLots(save).map(({ at }, index) => house(at, index)), ...STREET.map(shop)].join('');
