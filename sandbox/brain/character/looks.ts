/*
 * Describes a Zoi's appearance in words, split into what lasts and what they are wearing now.
 * Hair, skin, clothes and extras come from the portrait's settings, while build and eye colour are
 * worked out from the id. Whatever the player wrote about looks on the card is added at the end
 * and replaces nothing.
 */
import type { LooksBrain } from '../../../src/core/brain/voice';
import { NO_PHONE } from '../../../src/world/ages';
import type { Look } from '../../world/person';
import { kept, zoiOf } from '../surroundings';
import { bullets, capital, oneLine } from '../words';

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

const EXTRAS = {
  glasses: 'Accessories: Glasses',
  beard: 'Facial hair: A beard',
  moustache: 'Facial hair: A moustache',
};

/** The portraits show neither, so they go by the id. */
const BUILDS = ['Slim', 'Of average build', 'Tall', 'Sturdy'];
/**
 * With five colours against four builds, the pairs repeat only after twenty ids. Id 6 gives 6 % 4
 * = 2, "Tall", and 6 % 5 = 1, "Dark brown". Adding or removing an entry changes the looks of
 * existing Zois.
 */
const EYES = ['Hazel', 'Dark brown', 'Brown', 'Grey', 'Green'];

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
    // The parts are taken by position, so this order must match the Look tuple.
    const [style, colour, skin, clothes, extra] = zoi.look;
    // Read through optional steps, so that asking for looks does not create an empty record in the
    // save.
    const written = kept().hcMinds?.cards[id]?.looks;
    return {
      lasting: bullets([
        `Body: ${NO_PHONE.includes(zoi.stage) ? 'Small' : BUILDS[zoi.id % BUILDS.length]}`,
        `Hair: ${HAIR.find(([named]) => named.test(style))?.[1](colour) ?? `Long ${colour} hair`}`,
        `Eyes: ${EYES[zoi.id % EYES.length]}`,
        `Skin: ${capital(skin)}`,
        extra && EXTRAS[extra],
        written && `From their profile: ${oneLine(written)}`,
      ]),
      current: bullets([`Wearing (everyday outfit): ${capital(CLOTHES[clothes] ?? 'a plain T-shirt')}`]),
    };
  },
};
