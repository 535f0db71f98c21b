/*
 * Turns a Zoi's record into the traits and flavors that the voice works with. The habits in their
 * texting are first looked up as manners, and each manner gives two things: a value they hold dear
 * and a flavor for one of their traits. Traits, likes, job and life stage fill in the rest, with
 * fallbacks where something is absent.
 */
import type { Flavor, Traits } from '../../../src/core/brain/voice';
import type { LifeStage, TextingHabit } from '../../world/person';
import { PLACES } from '../../world/places';
import { isPupil } from '../../world/routine';
import type { Zoi } from '../../world/world';
import { capital } from '../words';

/** What somebody's way of texting says of what they hold dear, and of how their traits come across. */
const MANNERS: Partial<Record<TextingHabit, [value: string, flavor: string]>> = {
  warm: ['kindness', 'and_makes_you_feel_it'],
  dry: ['honesty', 'with_a_straight_face'],
  teasing: ['fun', 'with_a_wink'],
  formal: ['tradition', 'the_old-fashioned_way'],
  exclaims: ['excitement', 'at_full_volume'],
  bursts: ['company', 'all_at_once'],
  long: ['family', 'at_some_length'],
  short: ['peace_and_quiet', 'without_a_fuss'],
  slang: ['freedom', 'but_plays_it_cool'],
  ellipses: ['security', 'between_the_lines'],
  'asks-back': ['other_people', 'and_wants_to_hear_your_side'],
};

/**
 * A stage that is not listed gets the general goal in traitsOf.
 */
const LIFE_GOALS: Partial<Record<LifeStage, string>> = {
  Infant: 'Grow up',
  Toddler: 'Grow up',
  Child: 'Find out how everything works',
  LowTeen: 'Fit in',
  HighTeen: 'Find their own way',
  Youth: 'Make a name for themselves',
  Old: 'Keep everyone close',
  Elderly: 'Leave something behind',
};

/**
 * Habits without an entry are dropped and the later ones move up, which matters to flavorsOf,
 * where the position decides the trait.
 */
const mannersOf = ({ texting }: Zoi) => texting.flatMap((habit) => (MANNERS[habit] ? [MANNERS[habit]] : []));

const named = (name: string) => ({ id: name, name });

/**
 * Hands out copies, so that a caller who changes the lists does not change the Zoi.
 */
export const likesOf = ({ likes, dislikes }: Zoi) => ({ like: [...likes], dislike: [...dislikes] });

export function traitsOf(zoi: Zoi): Traits {
  const { job, traits, likes, stage } = zoi;
  // The order of the texting habits ranks the values. For dry, short and warm, "honesty" is the
  // core, and "peace and quiet" and "kindness" are the top ones.
  const values = mannersOf(zoi).map(([value]) => value.replace(/_/g, ' '));
  return {
    likes: likesOf(zoi),
    values: { core: values.slice(0, 1), top: values.slice(1) },
    skills: [job?.name, likes[0]].flatMap((name) => (name ? [{ name: capital(name) }] : [])),
    ambition: job ? `becoming the best ${job.name.toLowerCase()} in town` : `more time for ${likes[0]}`,
    school: isPupil(zoi) || job ? PLACES.school.name : '',
    step: stage,
    nature: named(traits[0] ?? 'Easygoing'),
    chars: traits.slice(1).map(named),
    life: named(LIFE_GOALS[stage] ?? 'Build a good life here'),
  };
}

/**
 * Pairs traits and manners by position. With three traits and the habits dry and teasing, the
 * first trait ends in "_with_a_straight_face", the second in "_with_a_wink", and the third gets no
 * flavor at all.
 */
export function flavorsOf(zoi: Zoi): Flavor[] {
  const manners = mannersOf(zoi);
  return zoi.traits.flatMap((name, place) => {
    const [, flavor] = manners[place] ?? [];
    return flavor ? [{ name, flavor: `${name}_${flavor}` }] : [];
  });
}
