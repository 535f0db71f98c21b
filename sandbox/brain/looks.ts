/*
 * Describes a Zoi's appearance in two short sentences: hair with an optional extra, and clothes.
 * Both are read from the portrait's settings, and an unknown id gives an empty object.
 */
import type { LooksBrain } from '../../src/core/brain/voice';
import type { Look } from '../world/person';
import { zoiOf } from './surroundings';

/** By a word in the portrait's name for the style; the first that fits. */
const HAIR: [RegExp, (colour: string) => string][] = [
  [/hijab/, () => 'A hijab'],
  [/hat/i, (colour) => `A hat over ${colour} hair`],
  [/bun/, (colour) => `A ${colour} bun`],
  [/bob|mia/, (colour) => `A ${colour} bob`],
  [/dreads/, (colour) => `Thick ${colour} locs`],
  [/curl|fro|frizzle|big/i, (colour) => `Curly ${colour} hair`],
  [/short|caesar|sides/i, (colour) => `Short ${colour} hair`],
  [/shaggy/, (colour) => `Shaggy ${colour} hair`],
];

/**
 * Each begins with a comma because it is joined straight onto the hair, as in "Short brown hair,
 * glasses."
 */
const EXTRAS = { glasses: ', glasses', beard: ', a beard', moustache: ', a moustache' };

const CLOTHES: Partial<Record<Look[3], string>> = {
  blazerAndShirt: 'a blazer and shirt',
  blazerAndSweater: 'a blazer over a sweater',
  collarAndSweater: 'a sweater with a collar',
  graphicShirt: 'a printed T-shirt',
  hoodie: 'a hoodie',
  overall: 'dungarees',
};

export const looks: LooksBrain = {
  async parts(id) {
    const zoi = zoiOf(id);
    if (!zoi) return {};
    // The gap skips the skin colour, which is third in the tuple; without it the clothes would be
    // read from the wrong place.
    const [style, colour, , clothes, extra] = zoi.look;
    // The first pattern that fits wins, so a style that names both curls and short sides comes out
    // as curly. Long hair is the fallback.
    const hair = HAIR.find(([named]) => named.test(style))?.[1](colour) ?? `Long ${colour} hair`;
    return {
      lasting: `${hair}${extra ? EXTRAS[extra] : ''}.`,
      current: `Wearing ${CLOTHES[clothes] ?? 'a plain T-shirt'}.`,
    };
  },
};
