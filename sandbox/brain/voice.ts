/*
 * Works out how a Zoi texts, from its ways of texting, its traits and how close it is to the other
 * person. The numbers of a relationship first become a tier through closeness; the tier then
 * steers the voice block for the prompt, the number of texts, the emoji and the typed-in habits.
 * Instructions for the model are plain sentences, while habits, case and emoji are short codes for
 * the phone's own code. An id that finds no Zoi gives neutral or empty results instead of an
 * error.
 */
import type {
  CaseHabit,
  EmojiHabit,
  TextingHabits,
  Tier,
  TurnPlan,
  VoiceBrain,
} from '../../src/core/brain/voice';
import type { RelationshipStats } from '../../src/core/commands/relationships';
import type { TextingHabit } from '../world/person';
import type { Zoi } from '../world/world';
import { forcedQuirks, voiceTools, withHandSet } from './character/by-hand';
import { growth } from './character/growth';
import { flavorsOf, likesOf, traitsOf } from './character/traits';
import { zoiOf } from './surroundings';
import { lines } from './words';

/** How each way of texting is told to the model. */
const STYLES: Record<TextingHabit, string> = {
  lowercase: 'all lowercase',
  punctuation: 'proper capitals and punctuation',
  'no-emoji': 'no emoji',
  'some-emoji': 'an emoji now and then',
  'lots-of-emoji': 'lots of emoji',
  'typed-faces': 'typed faces like :)',
  short: 'short, as few words as will do',
  long: 'long, in whole thoughts',
  bursts: 'bursts of quick little texts',
  dry: 'dry and understated',
  warm: 'warm',
  teasing: 'teasing',
  formal: 'formal',
  slang: 'slang and abbreviations',
  exclaims: 'exclamation marks',
  ellipses: 'trailing off with ...',
  'asks-back': 'asking back',
};

/** The habits that the phone's own code types in, by a way of texting or a trait. */
const HABITS: Record<string, string> = {
  lowercase: 'noperiods',
  bursts: 'triple',
  ellipses: 'dots',
  slang: 'lmao',
  warm: 'haha',
  'typed-faces': 'emoticons',
  Dramatic: 'caps',
  Energetic: 'caps',
  Impulsive: 'smash',
  'Free-spirited': 'runon',
  Scatterbrained: 'typofix',
  Anxious: 'typofix',
  'Sleep-deprived': 'typoleave',
};

/** What people leave out when they mind their manners. */
const PLAYFUL = ['lmao', 'caps', 'smash', 'typoleave'];
/**
 * Includes 'sour', so bad terms hold back playful habits just as distance does.
 */
const GUARDED: (Tier | '')[] = ['stranger', 'business', 'sour'];

const STANCES: Record<Tier, string> = {
  stranger: 'You hardly know them: be civil and a little wary.',
  acquaintance: 'Friendly, but you keep private things private.',
  friend: 'You are easy with each other.',
  close: 'You can say anything, and you skip the pleasantries.',
  romance: 'You are tender, in your own way.',
  family: 'You love them, and you know exactly how to annoy each other.',
  business: 'You know them through work, and it shows.',
  sour: 'You are on bad terms: be curt, and do not thaw at one kind word.',
};

/**
 * Tones that are not listed stand for themselves, as toneGroup falls back on the tone it was
 * given.
 */
const TONE_GROUPS: Record<string, string> = { flirty: 'kind', pushy: 'cold' };

/** A text that closes a conversation rather than asking for more. */
const A_CLOSER = /^(?:k+|ok(?:ay)?|cool|lol|bye|👍)[.!]*$/iu;
/** A greeting gives nobody anything to think about. */
const THOUGHT_FROM_CHARS = 16;

const textsSo = (id: string, habit: TextingHabit): boolean => zoiOf(id)?.texting.includes(habit) ?? false;

const styleOf = ({ texting }: Zoi): string => texting.map((habit) => STYLES[habit]).join('; ');

/**
 * A missing kind counts as 0, so a pair without any numbers comes out as strangers.
 */
function closeness(stats: RelationshipStats | undefined, noRomance = false): Tier {
  const of = (kind: string): number => stats?.[kind]?.value ?? 0;
  const friendship = of('Friendship');
  // The order decides, because the first row that fits wins. Friendship 70 with Romance 50 gives
  // romance, not close; Friendship -10 gives sour whatever the rest says. Business must reach 25
  // and also match the friendship: Business 30 with Friendship 20 is business, but with Friendship
  // 40 it is friend.
  const tiers: [Tier, boolean][] = [
    ['sour', friendship <= -10],
    ['romance', !noRomance && of('Romance') >= 50],
    ['family', of('Family') >= 30],
    ['close', friendship >= 60],
    ['business', of('Business') >= Math.max(25, friendship)],
    ['friend', friendship >= 25],
    ['acquaintance', friendship >= 5],
  ];
  // Nothing fits between -9 and 4, for instance, and that is a stranger.
  return tiers.find(([, fits]) => fits)?.[0] ?? 'stranger';
}

export const voiceOf = (zoi: Zoi, other: string, tier: Tier): string =>
  lines(
    '[How you sound]',
    `Style: ${styleOf(zoi)}`,
    `A text of yours, for its sound only: “${zoi.sample}”`,
    `Closeness to ${other}: ${tier}. ${STANCES[tier]}`,
  );

/**
 * Bad terms and a short style come before bursts, so a Zoi with both short and bursts sends one
 * text.
 */
function mostTexts(id: string, tier: Tier | ''): number {
  if (tier === 'sour' || textsSo(id, 'short')) return 1;
  return textsSo(id, 'bursts') ? 3 : 2;
}

/**
 * Settles the limits of one turn and says the same in `note`, so the two have to change together.
 * For “ok” from a friend with no special style, the result is at most 2 texts, no thought, and an
 * answer that may be left out.
 */
function plan(id: string, turn: { said: string; tier: Tier | ''; thoughtDue: boolean }): TurnPlan {
  const maxTexts = mostTexts(id, turn.tier);
  const thought = turn.thoughtDue && turn.said.length >= THOUGHT_FROM_CHARS;
  // The pattern covers the whole text: “ok!” closes the conversation, “ok, where?” does not. Then
  // `answer` is null, which leaves the choice open, where true demands one.
  const mayLeaveIt = turn.tier === 'sour' || A_CLOSER.test(turn.said);
  const count = maxTexts === 1 ? 'one text' : `at most ${maxTexts} texts`;
  const note = `This time: ${count}, and ${thought ? 'a' : 'no'} "thought". ${mayLeaveIt ? 'You may leave it on read.' : 'You do answer.'}`;
  return { answer: mayLeaveIt ? null : true, maxTexts, thought, note };
}

function habitsOf(id: string, tier: Tier | ''): TextingHabits {
  const { texting = [], traits = [] } = zoiOf(id) ?? {};
  // Signs without a habit drop out. Two signs may give the same one, as Dramatic and Energetic
  // both give 'caps', and the repeat is kept in this list.
  const all = [...texting, ...traits].flatMap((sign) => HABITS[sign] ?? []);
  // Playful habits go only at a guarded tier: with 'slang' and 'ellipses', a stranger gets 'dots'
  // and a friend gets 'lmao' and 'dots'. An empty tier is not guarded.
  return {
    habits: all.filter((habit) => !(GUARDED.includes(tier) && PLAYFUL.includes(habit))),
    faces: textsSo(id, 'exclaims') ? [':D', ':)', ';)', ':('] : [':)', ':/', ';)', ':('],
    dash: textsSo(id, 'punctuation') ? 'period' : 'comma',
    laugh: textsSo(id, 'formal') || textsSo(id, 'dry') ? 'none' : '',
  };
}

function caseOf(id: string): CaseHabit {
  // Lowercase is tried first and wins if a Zoi has both; '' means no particular case.
  return (['lowercase', 'punctuation'] as const).find((habit) => textsSo(id, habit)) ?? '';
}

function emojiOf(id: string, _personality: string | undefined, tier: Tier | ''): EmojiHabit {
  if (tier === 'sour') return 'none';
  // Lots of emoji shrink to one with strangers and at work. Bad terms never get this far, having
  // returned above.
  if (textsSo(id, 'lots-of-emoji')) return GUARDED.includes(tier) ? 'one' : 'lots';
  return textsSo(id, 'some-emoji') ? 'one' : 'none';
}

/** The ways of texting that a card lists beside the typed-in habits. */
const LISTED: Partial<Record<TextingHabit, string>> = {
  lowercase: 'lowercase',
  punctuation: 'punctuation',
  'no-emoji': 'emojinone',
  'some-emoji': 'oneemoji',
  'lots-of-emoji': 'emojilots',
  'asks-back': 'askback',
};

function traitsAtHand(id: string) {
  const zoi = zoiOf(id);
  return zoi ? traitsOf(zoi) : null;
}

function habitsFor(id: string): string[] {
  // A way of texting may show up twice under different codes: lowercase gives 'lowercase' here and
  // 'noperiods' from the habits.
  const listed = zoiOf(id)?.texting.flatMap((habit) => LISTED[habit] ?? []) ?? [];
  // The tier 'close' is passed because it is not guarded, so the card shows playful habits as
  // well. The Set removes repeats.
  return [...new Set([...listed, ...habitsOf(id, 'close').habits])];
}

function picksOf(id: string) {
  const zoi = zoiOf(id);
  return zoi ? flavorsOf(zoi) : [];
}

/**
 * The order of the spreads matters: members written below replace those of the same name from
 * `growth` and voiceTools.
 */
export const voice = {
  ...growth,
  ...voiceTools(picksOf),
  habitsFor,
  closeness,
  plan,
  habitsOf,
  caseOf,
  emojiOf,
  toneGroup: (tone) => TONE_GROUPS[tone] ?? tone,
  // Reads the first word after “Mood: ” at the start of a line: “Mood: very happy” gives “very”.
  // No such line gives ''.
  moodOf: (now) => /^Mood: (\w+)/m.exec(now)?.[1] ?? '',

  block(id, { stats, other, noRomance }) {
    const zoi = zoiOf(id);
    return zoi ? voiceOf(zoi, other, closeness(stats, noRomance)) : '';
  },

  mannerLine(id: string) {
    const zoi = zoiOf(id);
    return zoi ? `Sound like yourself (${zoi.traits.join(', ').toLowerCase()}): ${styleOf(zoi)}.` : '';
  },

  /** Anybody can tell what somebody does for a living; it takes a friend to know what they like. */
  knownAbout(card, tier, separator) {
    // An empty tier is treated like a stranger here: nothing is known.
    if (tier === '' || tier === 'stranger') return '';
    // Acquaintances and colleagues get the job only; the other tiers that come this far, 'sour'
    // among them, also get the likes.
    const knowsWell = tier !== 'acquaintance' && tier !== 'business';
    const facts = [
      card.job && `Their job: ${card.job}`,
      knowsWell && card.likes && `They like: ${card.likes}`,
    ];
    // Missing facts are dropped before joining, so no separator is left hanging.
    return facts.filter(Boolean).join(separator);
  },

  devTraitsOf: traitsAtHand,
  traits: async (id) => traitsAtHand(id),

  flavorsOf: (id) => withHandSet(id, picksOf(id)),
  // Calls the growthOf of `growth` directly, since this member takes its place in `voice`, and
  // puts the quirks set by hand after what it gives.
  growthOf: (id) => [...growth.growthOf(id), ...forcedQuirks(id)],

  async likesNow(id) {
    const zoi = zoiOf(id);
    return zoi ? likesOf(zoi) : null;
  },
} satisfies VoiceBrain;
