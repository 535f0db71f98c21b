/*
 * Judges texts by word patterns, without asking an AI: whether they are English, how hostile they
 * are, and whether they ask for or agree to something. Hostility gives a score, the score gives a
 * chance, and blockDecision rolls against that chance. The other readings do not involve chance.
 */
import type { Hostility } from '../../../src/core/brain/reply';
import type { CodeRead, TextReadBrain } from '../../../src/core/brain/social';
import { isCruel, isInsult, isThreat } from '../../ai/character/topics/feelings';
import { mentions } from '../words';

const SAYS_STOP = /\b(?:stop (?:it|texting|that)|enough,|leave me alone|until you can be civil)/i;
const BACKS_OFF = /\b(?:sorry|apologi[sz]e|my bad|forgive me|okay|ok)\b/i;
const ASKS_FOR_A_WORD = /\b(?:good word|unblock|blocked me|(?:talk|speak) to \w+ for me)\b/i;
const AGREES = /\b(?:yes|sure|of course|i'?ll (?:talk|speak|go|have a word)|leave it (?:to|with) me)\b/i;

/** None that another language has too, such as "a" and "me" of Portuguese. */
const ENGLISH_WORD =
  /^(?:the|an|and|but|is|are|it|its|im|i|you|your|my|he|she|they|to|of|for|with|not|yes|what|how|that|this|have|did|will|can)$/;
/**
 * Any letter outside a to z, such as an accented one, marks the word as foreign by itself.
 */
const FOREIGN_WORD =
  /[^a-z]|^(?:ich|du|ist|bin|und|nicht|der|das|meine?|ein|mit|je|tu|est|et|pas|les?|une?|moi|que|el|los?|es|muy|con|yo|non|che|sono|il|per|eu|minha|meu|ik|mijn|oma|dat|de|het|een|en|niet|nie|co|tak|ja|jest|bir|ve|ben)$/;

/** By the little words. Null when they do not tell. */
function isEnglish(texts: string[]): boolean | null {
  const words =
    texts
      .join(' ')
      .toLowerCase()
      .match(/\p{L}[\p{L}\p{M}]*/gu) ?? [];
  const more = words.filter((word) => ENGLISH_WORD.test(word)).length;
  const less = words.filter((word) => FOREIGN_WORD.test(word)).length;
  // "yes ich bin" counts one against two, so it is not English. A lone "okay" is in neither list
  // and gives null.
  return more === less ? null : more > less;
}

/** Below this nobody blocks: one rude word, or one round of badgering, is only annoying. */
const BLOCK_FLOOR = 1;
const CHANCE_PER_POINT = 0.5;

function hostility(texts: string[]): Hostility {
  const [threat, cruel] = [texts.some(isThreat), texts.some(isCruel)];
  // A threat or cruelty adds 3 once, even when both occur: one insult with a threat scores 4.
  return { threat, cruel, score: texts.filter(isInsult).length + (threat || cruel ? 3 : 0) };
}

/** Family puts up with more. */
function blockChance(score: number, { extra, family }: Partial<CodeRead>): number {
  // A score of 2 gives a chance of 0.5, or 0 from family; a score of 3 gives 1, or 0.5 from
  // family.
  const over = score + (Number(extra) || 0) - BLOCK_FLOOR - (family ? 1 : 0);
  return Math.min(1, Math.max(0, over * CHANCE_PER_POINT));
}

/** Reads English by a few patterns. */
export const textRead = {
  // When the new texts do not tell, the reader's `own` texts decide, and if they do not either,
  // the burst counts as readable.
  readable: (burst, own) => isEnglish(burst) ?? isEnglish(own) ?? true,
  hostility,
  blockChance,
  trouble: (burst) => hostility(burst).score > 0,
  answer: (texts) => (AGREES.test(texts.join(' ')) ? 'yes' : 'no'),

  // Only the last of `mine` counts as the request to stop, and a single text that backs off is
  // enough to clear the whole burst.
  stopIgnored: (mine, burst) =>
    SAYS_STOP.test(mine.at(-1) ?? '') && burst.length > 0 && !burst.some((text) => BACKS_OFF.test(text)),

  askedGoodWord: (text, names) => ({
    asked: ASKS_FOR_A_WORD.test(text),
    name: names.find((name) => mentions(text, name)),
  }),

  blockDecision(read) {
    const { threat, cruel, score } = hostility(read.burst);
    const chance = blockChance(score, read);
    if (chance === 0 || Math.random() >= chance) return null;
    // The wording matters: kindOf in blockHold finds 'threat' and 'cruel' inside such reasons.
    return {
      why: (threat && 'they threatened me') || (cruel && 'they were cruel') || 'they were rude',
      chance,
      score,
    };
  },
} satisfies TextReadBrain;
