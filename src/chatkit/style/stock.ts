/*
 * Rewords a reply so that it leans less on stock phrases and on sentences others have sent. Each
 * text first loses its fillers, then its shared sentences, and then runs through the whole swap
 * table. Texts that are still entirely shared are dropped at the end, unless nothing else would
 * remain. Random draws are taken only in the swaps, in text and table order, so reordering either
 * changes what a seed gives.
 */
import { LETTER } from '../../core/basics/text';
import { pattern, wholeWords } from '../pattern';
import { capitalised, closeUpStops, hasWords, type MaybeText, startsWithCapital, textOf } from '../words';
import { CODE_HABITS } from './habits';
import { pickOf, type Random } from './random';
import { keyCounts, plainKey, sentencesOf } from './shared-ring';

interface UnstockOptions {
  /** This Zoi's own earlier texts. */
  recent?: readonly string[] | null;
  /** Sentences that other Ruza sent lately. */
  shared?: readonly string[] | null;
  rnd?: Random | null;
}

interface Swap {
  /**
   * Reused for exec and test on many texts, so it must not have the g flag, whose lastIndex would
   * carry over between calls.
   */
  phrase: RegExp;
  /**
   * Must not be empty, since pickOf needs an element to return.
   */
  equals: string[];
  /** Every other phrase means something else inside a longer sentence. */
  anywhere?: true;
}

const STOCK_OPENER = [
  /honestly|ngl|not gonna lie|to be fair|to be honest|tbh/,
  /at the end of the day|if i'?m (?:being )?honest/,
];
// Without their comma these are plain words: "look at this", "to be honest with you".
const OPENER_WITH_A_MARK = /i mean|look/;
const OPENER_GOES_ON = /\s+(?:with|to)\b/;

/**
 * Each pattern removes one match, in this order: "Honestly, it is honestly fine, tbh." loses its
 * opener, then ", tbh", then the bare "honestly", and ends as "it is fine."
 */
const STOCK_DROP = [
  pattern('i')`^(?:${STOCK_OPENER}(?:[,.]|(?!${OPENER_GOES_ON}))|${OPENER_WITH_A_MARK}[,.])\s+(?=\S)`,
  /,\s*(?:honestly|tbh|ngl|to be honest)(?=[,.!?]|\s*$)/i,
  /\s(?:honestly|tbh|ngl)(?=\s)/i,
];

const swap = (phrase: string, ...equals: string[]): Swap => ({ phrase: wholeWords(phrase), equals });

/**
 * A text passes through every entry from top to bottom, so a replacement that matches a later
 * phrase can be swapped again.
 */
const STOCK_SWAP: Swap[] = [
  swap(
    'nothing planned yet',
    'no plans yet',
    'not sure yet',
    "haven't decided yet",
    'nothing set yet',
    'no idea yet',
  ),
  swap('no plans yet', 'nothing planned yet', 'not sure yet', "haven't decided yet"),
  swap('it grows on (?:ya|you)', 'you get used to it', 'it gets better', 'give it time'),
  swap('nothing much', 'not a lot', 'the usual', 'not much really', 'same old'),
  {
    ...swap('just (?:vibing|chilling?)', 'taking it easy', 'doing nothing much', 'lying around'),
    anywhere: true,
  },
  swap('sounds good', 'works for me', 'fine by me', 'ok cool'),
  swap('no worries', "it's fine", 'all good', "don't sweat it"),
  swap('same here', 'same', 'me too', 'likewise'),
  swap('it is what it is', "that's how it goes", "can't change it", 'oh well'),
];

const SWAP_RATE = 0.5;

const FILLER = /yeah|yea|yep|nah|naw|no|nope|ok|okay|oh|well|lol|haha|eh|meh|hmm+|so|but|and/;
const CLAUSE_JUST_BEGUN = pattern('i')`(?:^|[.!?,;:])\s*(?:${FILLER}\s+)*$`;
/**
 * The range leaves out the surrogates, so an emoji such as 😀 after a phrase does not count as more
 * words.
 */
const MORE_WORDS = /^\s*[A-Za-z0-9\u00C0-\uD7FF\uE000-\uFFFF]/;
/**
 * A single stop goes, but the lookahead spares the "..." of "...wait what".
 */
const STRAY_OPENING_MARK = /^\s*(?:,|\.(?!\.))\s*/;

/** Drops the filler once, unless it is all that the text says. */
function dropFiller(text: string, filler: RegExp): string {
  const rest = text.replace(filler, '');
  return LETTER.test(rest) ? rest : text;
}

const withoutFillers = (text: string): string =>
  closeUpStops(STOCK_DROP.reduce(dropFiller, text).replace(STRAY_OPENING_MARK, '')).trim();

function withOwnSentences(text: string, isShared: (sentence: string) => boolean): string {
  const sentences = sentencesOf(text);
  const own = sentences.filter((sentence) => !isShared(sentence));
  // If only wordless scraps such as "..." would remain, the text stays whole, shared sentences
  // included.
  return own.length < sentences.length && own.some(hasWords) ? own.join(' ') : text;
}

/** A phrase that was said lately always gives way, and takes no draw for that. */
function swapPhrase(
  text: string,
  { phrase, equals, anywhere }: Swap,
  saidLately: string,
  rnd: Random,
): string {
  const match = phrase.exec(text);
  if (!match) return text;
  const before = text.slice(0, match.index);
  const after = text.slice(match.index + match[0].length);
  // In "well, nah nothing much" only a filler follows the comma, so the phrase stands alone; in
  // "that sounds good" it does not.
  const standsAlone = CLAUSE_JUST_BEGUN.test(before) && !MORE_WORDS.test(after);
  if (!anywhere && !standsAlone) return text;
  if (!phrase.test(saidLately) && rnd() >= SWAP_RATE) return text;
  // A draw of 0.3 over four equals gives 1.2, so the second one is taken.
  const equal = pickOf(equals, rnd());
  return before + (startsWithCapital(match[0]) ? capitalised(equal) : equal) + after;
}

/** Keeps the Ruza from all wording things alike: fillers go, stock phrases vary, and nobody echoes another. */
export function unstock(texts: readonly MaybeText[], options: UnstockOptions = {}): string[] {
  const written = texts.map(textOf);
  if (!CODE_HABITS) return written;
  const rnd = options.rnd ?? Math.random;
  const sharedKeys = (options.shared ?? []).map(plainKey);
  const saidLately = [...(options.recent ?? []), ...sharedKeys].join('\n');
  // Short keys are left out here but stay in saidLately: another's "sounds good" forces a swap,
  // yet is never cut as a copy.
  const ownable = new Set(sharedKeys.filter(keyCounts));
  const isShared = (text: string) => ownable.has(plainKey(text));

  // Fillers go first, so "Honestly, what a day" is still recognised as the shared "what a day".
  const reworded = written
    .map((text) => withOwnSentences(withoutFillers(text), isShared))
    .map((text) => STOCK_SWAP.reduce((now, entry) => swapPhrase(now, entry, saidLately, rnd), text));
  const own = reworded.filter((text) => !isShared(text));
  // If every text is shared, all of them stay. Texts without words go in either case, so the
  // result can be empty.
  return (own.length > 0 ? own : reworded).filter(hasWords);
}
