import { hasLink } from '../links';
import { LINE_GAP, pattern } from '../pattern';
import { type MaybeText, textOf } from '../words';
import { ABBREVIATION_ABROAD } from './sentences';

const AFTER_A_SENTENCE = pattern('u')`(?<!${ABBREVIATION_ABROAD})[.!?]["')\]]*\s+`;
const SENTENCE_START = [/^["'([]*/, AFTER_A_SENTENCE, LINE_GAP];
// Georgian has capitals that nobody writes.
const SMALL_START = pattern('gu')`${SENTENCE_START}(?!\p{Script=Georgian})\p{Ll}`;
// A second capital marks a word such as "OK" or "USA".
const CAPITAL_START = pattern('gu')`${SENTENCE_START}\p{Lu}(?!\p{Lu})`;
const ANY_CAPITAL = /\p{Lu}/u;
const SMALL_I = /\bi(?![.\w])/g;
const CAPITAL_I = /\bI(?![.\w])/g;
const BEYOND_ENGLISH = /[^\P{L}A-Za-z]/u;

/**
 * In other languages "i" may be a small word, such as the Polish "and", or have the Turkish capital "İ", and a
 * number with a stop may be a date: "am 5. und 6. Juni".
 */
function withCapitals(text: string, foreign: boolean): string {
  const cased = text.replace(SMALL_START, (start, at: number) => {
    const stays = foreign && (start.endsWith('i') || /\d/.test(text.charAt(at - 1)));
    return stays ? start : start.toUpperCase();
  });
  return foreign || BEYOND_ENGLISH.test(text) ? cased : cased.replace(SMALL_I, 'I');
}

const withoutCapitals = (text: string): string =>
  ANY_CAPITAL.test(text)
    ? text.replace(CAPITAL_START, (start) => start.replace('İ', 'i').toLowerCase()).replace(CAPITAL_I, 'i')
    : text;

/**
 * Holds the starts of sentences, and "I", to the Zoi's case habit. Names inside a sentence stay.
 * `foreign` says that the text is known not to be English.
 */
export function recase(given: MaybeText, mode?: MaybeText, foreign = false): string {
  const text = textOf(given);
  if (hasLink(text)) return text;
  if (mode === 'punctuation') return withCapitals(text, foreign);
  return mode === 'lowercase' ? withoutCapitals(text) : text;
}
