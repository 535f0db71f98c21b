/** Icons that the set has no glyph for, drawn on its 256 grid with its bold stroke. */

const GREY = '#9892b8';
const LILAC = '#8b6cf0';
const RED = '#ec5f66';

/**
 * The round caps do more than soften the ends: a dash of length 0 still paints a dot 24 wide,
 * which is how `rc-unread` gets its dotted tick.
 */
const stroke = (path: string, colour: string, more = '') =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="24" stroke-linecap="round" stroke-linejoin="round" ${more}/>`;
/**
 * The outline has the fill's colour, so it rounds the corners and adds 10 units on each side: the
 * 84 wide square of `av-square` paints 104 wide.
 */
const solid = (path: string, colour: string) =>
  `<path d="${path}" fill="${colour}" stroke="${colour}" stroke-width="20" stroke-linejoin="round"/>`;
const disc = (x: number, y: number, radius: number, colour: string) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${colour}"/>`;
/**
 * The white disc fills the whole grid and has to come first, since SVG paints later shapes over
 * earlier ones.
 */
const onWhite = (shape: string) => disc(128, 128, 128, '#fff') + shape;

const FIRST_TICK = 'M16 132l42 42 92-92';
/**
 * Its long arm is that of the first tick moved 90 to the right. The path is about 153 long, so a
 * dot every 36.5 makes five.
 */
const SECOND_TICK = 'M132 158l16 16 92-92';
const SPARK = 'M128 20q16 92 108 108q-92 16-108 108q-16-92-108-108q92-16 108-108z';
/**
 * Centres about 42 from (128, 130), where the flower's middle goes. Neighbours are some 49 apart,
 * so petals of radius 29 overlap.
 */
const PETALS = [
  [128, 88],
  [168, 117],
  [153, 164],
  [103, 164],
  [88, 117],
] as const;

/**
 * Each key becomes a file name, so keep to letters, digits, `_` and `-`: the dev server's pattern
 * matches nothing else.
 */
const PICTURES: Record<string, string> = {
  'rc-asleep':
    stroke('M14 170l36 36 76-76M106 192l14 14 46-46', GREY) + stroke('M170 44h70l-70 76h70', LILAC),
  'rc-unread': stroke(FIRST_TICK, GREY) + stroke(SECOND_TICK, LILAC, 'stroke-dasharray="0 36.5"'),
  'rc-ai-wait': stroke(SPARK, GREY, 'stroke-dasharray="50 35" stroke-dashoffset="25"'),
  'rc-ai-sent': solid(SPARK, LILAC),
  'rc-ai-fail': solid(SPARK, '#f3a0a5') + stroke('M40 40l176 176', RED),

  avatar: onWhite(
    disc(128, 100, 42, '#c9bdf0') + solid('M62 204q10-44 66-44t66 44q-66 44-132 0z', '#c9bdf0'),
  ),
  'av-heart': onWhite(solid('M128 184c-90-50-50-122 0-80c50-42 90 30 0 80z', '#ffa9cb')),
  'av-star': onWhite(solid('M128 70l17 38 41 4-31 28 9 41-36-21-36 21 9-41-31-28 41-4z', '#ffd782')),
  'av-circle': onWhite(disc(128, 128, 58, '#a5caff')),
  'av-triangle': onWhite(solid('M128 72l54 94h-108z', '#9be3c3')),
  'av-square': onWhite(solid('M86 86h84v84h-84z', '#ffbf9b')),
  'av-diamond': onWhite(solid('M128 68l52 60-52 60-52-60z', '#c4aefb')),
  'av-flower': onWhite(
    PETALS.map(([x, y]) => disc(x, y, 29, '#f5b0e4')).join('') + disc(128, 130, 20, '#ffe9a8'),
  ),
  'av-moon': onWhite(solid('M114 76a54 54 0 1 0 66 68a58 58 0 0 1-66-68z', '#aeb4f7')),
};

/** File name to picture. */
export const drawnIcons = (): [string, string][] =>
  Object.entries(PICTURES).map(([name, picture]) => [
    `${name}.svg`,
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256">${picture}</svg>`,
  ]);
