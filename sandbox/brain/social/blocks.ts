/*
 * Holds the rules for how long a block lasts, how likely it is to end, and what a friend's good
 * word does to it. Both brains draw on the blocker's nature, which is boiled down from traits to a
 * single grudge value. Blocks are changed in place, through `nextDay`, `pestered` and `words`. A
 * good word that has to wait is kept in a list with the game minute and tried again later.
 */
import type { BlockHoldBrain, Blocking, Dials, GoodWordBrain } from '../../../src/core/brain/social';
import { zoiOf } from '../surroundings';
import { firstWord } from '../words';

declare module '../../../src/core/records/conversation' {
  interface Block {
    /** The game days on which texts were sent into it. */
    pestered?: number[];
    /** Who has put in a good word. */
    words?: string[];
  }
}

declare module '../../../src/core/brain/social' {
  interface GoodWord {
    /** The game minute since which it has waited. */
    kept?: number;
  }
}

/** By kind of block: the days it holds, and the chance that it then ends. */
const KINDS: Record<string, [days: number, chance: number]> = {
  threat: [6, 0.4],
  cruel: [3, 0.6],
  fedUp: [1, 0.8],
};

const GRUDGES: Record<string, number> = {
  Stubborn: 1,
  Proud: 1,
  Touchy: 1,
  Imperious: 1,
  Patient: -1,
  Easygoing: -1,
  Gentle: -1,
  'Big-hearted': -1,
};

const MOST_EXTRA_DAYS = 7;
const SORE_DAYS = 3;
const MOST_WORDS = 3;
const RETRY_MINUTES = 30;
const LISTENED_TO = ['friend', 'close', 'family', 'romance'];

/**
 * A kind that is not in the table holds for 2 days with an even chance.
 */
const termsOf = (kind: string): [days: number, chance: number] => KINDS[kind] ?? [2, 0.5];

/**
 * Only the sign of the sum counts: Stubborn, Proud and Gentle add up to 1, and four grudging
 * traits still give 1. A Zoi who is not found gives 0.
 */
const leanOf = (id: string): Dials => ({
  grudge: Math.sign((zoiOf(id)?.traits ?? []).reduce((sum, trait) => sum + (GRUDGES[trait] ?? 0), 0)),
});

/** Each earlier block, and a grudging nature, makes them harder. */
const hardness = ({ times, dials }: Blocking): number => times - 1 + (Number(dials.grudge) || 0);

/**
 * A second block for cruelty by a grudging Zoi has a hardness of 2, so it holds 3 + 2 = 5 days,
 * and its chance falls from 0.6 to 0.4. The floors are one day and 0.2.
 */
const holdDays = (kind: string, blocker: Blocking): number =>
  Math.max(1, termsOf(kind)[0] + hardness(blocker));

const unblockChance = (kind: string, blocker: Blocking): number =>
  Math.max(0.2, termsOf(kind)[1] - 0.1 * hardness(blocker));

export const blockHold = {
  CODE_BLOCK_HOLD: true,
  holdDays,
  unblockChance,
  // Looks for these words inside the reason, threat first; any other reason counts as 'fedUp'.
  kindOf: (why) => ['threat', 'cruel'].find((kind) => why.includes(kind)) ?? 'fedUp',
  rollUnblock: (kind, blocker) => Math.random() < unblockChance(kind, blocker),
  againDays: (kind, blocker) => Math.ceil(holdDays(kind, blocker) / 2),
  keptOn: ({ stopIgnored, hostility }) => (stopIgnored && hostility?.score ? 'I told them to stop' : ''),

  // Each game day adds one day at most, however many texts come in, and after seven such days the
  // block grows no further.
  extend(block, { day }) {
    const { pestered = [], nextDay } = block;
    if (day === null || nextDay === undefined || pestered.includes(day) || pestered.length >= MOST_EXTRA_DAYS)
      return false;
    Object.assign(block, { pestered: [...pestered, day], nextDay: nextDay + 1 });
    return true;
  },

  afterLine: ({ day }, { other, today }) =>
    today !== null && today - day < SORE_DAYS
      ? `You had blocked ${firstWord(other)} and have only just let them back in. You are still a little sore, and nothing romantic resumes yet.`
      : '',
} satisfies BlockHoldBrain;

export const goodWord = {
  leanOf: (_voice, id) => leanOf(id),
  canSpeak: (tier) => LISTENED_TO.includes(tier),
  holdDays: (waitDays, times) => (waitDays ?? 2) + times - 1,
  room: ({ own, words = [] }, by) => !own && words.length < MOST_WORDS && !words.includes(by),

  async weigh(ask, voice, by, blocker) {
    const between = await ask('relationships.get_value_between', {
      owner_id: Number(blocker),
      target_id: Number(by),
    });
    return { tier: voice?.closeness?.(between?.stats) ?? 'stranger', lean: leanOf(blocker) };
  },

  /** Somebody dear ends any block but one for a threat. A friend halves what is left of it. */
  settle({ block, by, day, tier }) {
    // The word is noted before the tier is looked at, so one from a stranger also uses up a place
    // among the three.
    block.words = [...(block.words ?? []), by];
    if (!LISTENED_TO.includes(tier) || day === null) return 'none';
    // With `nextDay` 16 on day 10, half of the 6 days is 3, so the block now runs to day 13. One
    // remaining day halves to 0, which ends it.
    const left = Math.floor(((block.nextDay ?? day + 2) - day) / 2);
    if (left < 1 || (tier !== 'friend' && block.kind !== 'threat')) return 'ended';
    block.nextDay = day + left;
    return 'shorter';
  },

  later(list, word, now) {
    const waits = list.some(({ by, blocker }) => by === word.by && blocker === word.blocker);
    if (!waits) list.push({ ...word, kept: now });
  },

  // The distance is taken without its sign, so a word still comes due when the game clock has gone
  // backwards.
  due: (list, now, test) =>
    list.find((word) => Math.abs(now - (word.kept ?? 0)) >= RETRY_MINUTES && test(word)),
} satisfies GoodWordBrain;
