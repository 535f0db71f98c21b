import { isForeign } from '../../core/basics/text';
import { hasLink } from '../links';
import { LINE_GAP, pattern } from '../pattern';
import { type MaybeText, textOf } from '../words';
import { ABBREVIATION_ABROAD } from './sentences';

const AFTER_A_SENTENCE = pattern('u')`(?<!${ABBREVIATION_ABROAD})[.!?]["')\]]*\s+`;
const SENTENCE_START = pattern()`${[/^["'([]*/, AFTER_A_SENTENCE, LINE_GAP]}[¿¡]*`;
/** Georgian has capitals that nobody writes, and the Dutch "'s avonds" keeps its small letter. */
const NEVER_CAPITAL = /\p{Script=Georgian}|(?<=')\p{Ll}\s/u;
const SMALL_START = pattern('gu')`${SENTENCE_START}(?!${NEVER_CAPITAL})\p{Ll}`;
// A second capital marks a word such as "OK" or "USA".
const CAPITAL_START = pattern('gu')`${SENTENCE_START}\p{Lu}(?!\p{Lu})`;
const ANY_CAPITAL = /\p{Lu}/u;
const SMALL_I = /\bi(?![.\w])/g;
const CAPITAL_I = /\bI(?![.\w])/g;
const BEYOND_ENGLISH = /[^\P{L}A-Za-z]/u;
/** In other languages the stop of a number, a lone letter or "np" rarely ends a sentence: "am 5. und 6. Juni". */
const SHORT_FORM = /(?:\d|(?<!\p{L})(?:[a-z]|np))$/iu;
const SHORT_FORM_REACH = 3;

/** For a text that is known not to be English, and no more. */
export const SOME_LANGUAGE = 'some language';
const TURKISH_LETTER = /[ığİ]/;

const isTurkish = (language: string): boolean => /turkish|azerbaijani/i.test(language);

function upper(start: string, language: string): string {
  // It may be Turkish, whose "i" has a capital of its own.
  if (language === SOME_LANGUAGE && start.endsWith('i')) return start;
  return (isTurkish(language) ? start.replace('i', 'İ') : start).toUpperCase();
}

const lower = (start: string, language: string): string =>
  start
    .replace('I', isTurkish(language) ? 'ı' : 'i')
    .replace('İ', 'i')
    .toLowerCase();

/** Rewrites each start of a sentence that the pattern finds. */
function withStarts(text: string, found: RegExp, language: string, change: typeof upper): string {
  const foreign = isForeign(language);
  return text.replace(found, (start, at: number) => {
    const before = text.slice(Math.max(at - SHORT_FORM_REACH, 0), at);
    return foreign && SHORT_FORM.test(before) ? start : change(start, language);
  });
}

function withCapitals(text: string, language: string): string {
  const cased = withStarts(text, SMALL_START, language, upper);
  // Elsewhere "i" may be a small word, such as the Polish "and".
  const hasPronoun = language ? !isForeign(language) : !BEYOND_ENGLISH.test(text);
  return hasPronoun ? cased.replace(SMALL_I, 'I') : cased;
}

function withoutCapitals(text: string, language: string): string {
  if (!ANY_CAPITAL.test(text)) return text;
  const cased = withStarts(text, CAPITAL_START, language, lower);
  return isForeign(language) ? cased : cased.replace(CAPITAL_I, 'i');
}

/**
 * Holds the starts of sentences, and "I", to the Zoi's case habit. Names inside a sentence stay.
 * `language` is empty where nobody knows it.
 */
export function recase(given: MaybeText, mode?: MaybeText, language = ''): string {
  const text = textOf(given);
  if (hasLink(text)) return text;
  const known = language === SOME_LANGUAGE && TURKISH_LETTER.test(text) ? 'Turkish' : language;
  if (mode === 'punctuation') return withCapitals(text, known);
  return mode === 'lowercase' ? withoutCapitals(text, known) : text;
}
