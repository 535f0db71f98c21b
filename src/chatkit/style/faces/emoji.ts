import { pattern } from '../../pattern';
import { foldBlanks, type MaybeText, textOf } from '../../words';
import type { Random } from '../random';

// U+20000 to U+3FFFF are left out: they are the rarer Chinese and Japanese characters.
const BASE = /[\u2600-\u27BF\u{10000}-\u{1FFFF}\u{40000}-\u{10FFFF}]/u;
const JOINED_PART = pattern('u')`\u200D${BASE}\uFE0F?`;
const FLAG = /[\u{1F1E6}-\u{1F1FF}]{2}/u;
/** In "I ❤️ you" the heart is a word, and after "I" also before a name. */
const HEART_AS_A_WORD = /(?<=[\p{L}\p{N}] )[❤♥]\uFE0F? (?=\p{Ll})|(?<=\b[Ii] )[❤♥]\uFE0F? (?=\p{L})/u;
const EMOJI_UNIT = pattern('gu')`(?!${HEART_AS_A_WORD})(?:${FLAG}|${BASE}(?:\uFE0F|\u20E3)?${JOINED_PART}*)`;

const ENDS_LIKE_A_SENTENCE = /[\p{L}\p{M}\p{N})]$/u;
const NEXT_SENTENCE = /^\s+\p{Lu}/u;

interface Allowance {
  /** How often a reply may keep any emoji at all. */
  chance: number;
  perText: number;
  texts(inReply: number): number;
}

const NO_HABIT: Allowance = { chance: 0.125, perText: 1, texts: () => 1 };
const ALLOWANCES = new Map<MaybeText, Allowance>([
  ['lots', { chance: 0.75, perText: 2, texts: (inReply) => Math.ceil(inReply / 2) }],
  ['one', { chance: 0.5, perText: 1, texts: () => 1 }],
  ['none', { chance: 0, perText: 0, texts: () => 0 }],
]);

export const emojiUnits = (text?: MaybeText): string[] => textOf(text).match(EMOJI_UNIT) ?? [];

export const hasEmoji = (text: MaybeText): boolean => emojiUnits(text).length > 0;

const tidyEmoji = (text: string): string =>
  foldBlanks(text)
    .replace(/[ \t](?=[,.!?])/g, '')
    .replace(/^[ \t]|[ \t]$/g, '');

/** Keeps the first `max` emoji. One that stood between two sentences leaves a full stop. */
function cutEmoji(text: string, max: number): string {
  let seen = 0;
  const cut = text.replace(EMOJI_UNIT, (unit, at: number) => {
    if (++seen <= max) return unit;
    const endedSentence =
      NEXT_SENTENCE.test(text.slice(at + unit.length)) &&
      ENDS_LIKE_A_SENTENCE.test(text.slice(0, at).trimEnd());
    return endedSentence ? '.' : '';
  });
  return tidyEmoji(cut);
}

/** A text of nothing but emoji keeps one. */
const keepEmoji = (text: string, max: number): string => cutEmoji(text, max) || (emojiUnits(text)[0] ?? '');

/** For the model's history, so that it does not copy emoji the Zoi never uses. */
export const stripEmojiText = (text?: MaybeText): string => cutEmoji(textOf(text), 0) || textOf(text);

/** Holds a reply to the Zoi's emoji mode. The last texts keep theirs: an emoji closes what was said. */
export function tameEmoji(texts: readonly string[], mode?: MaybeText, rnd?: Random | null): string[] {
  const withEmoji = [...texts.keys()].filter((at) => hasEmoji(texts[at]));
  if (withEmoji.length === 0) return [...texts];
  const allowance = ALLOWANCES.get(mode) ?? NO_HABIT;
  const allowed = (rnd ?? Math.random)() < allowance.chance;
  const keepers = allowed ? withEmoji.slice(-allowance.texts(texts.length)) : [];
  return texts.map((text, at) =>
    withEmoji.includes(at) ? keepEmoji(text, keepers.includes(at) ? allowance.perText : 0) : text,
  );
}
