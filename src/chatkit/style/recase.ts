import { hasLink } from '../links';
import { LINE_GAP, pattern } from '../pattern';
import { type MaybeText, textOf } from '../words';

const SENTENCE_START = [/^["'([]*/, /[.!?]["')\]]*\s+/, LINE_GAP];
const SMALL_START = pattern('g')`${SENTENCE_START}[a-z]`;
// A second capital marks a word such as "OK" or "USA".
const CAPITAL_START = pattern('g')`${SENTENCE_START}[A-Z](?![A-Z])`;
const ANY_CAPITAL = /[A-Z]/;
const SMALL_I = /\bi(?![.\w])/g;
const CAPITAL_I = /\bI(?![.\w])/g;

const withCapitals = (text: string): string =>
  text.replace(SMALL_START, (start) => start.toUpperCase()).replace(SMALL_I, 'I');

const withoutCapitals = (text: string): string =>
  ANY_CAPITAL.test(text)
    ? text.replace(CAPITAL_START, (start) => start.toLowerCase()).replace(CAPITAL_I, 'i')
    : text;

/** Holds the starts of sentences, and "I", to the Zoi's case habit. Names inside a sentence stay. */
export function recase(given: MaybeText, mode?: MaybeText): string {
  const text = textOf(given);
  if (hasLink(text)) return text;
  if (mode === 'punctuation') return withCapitals(text);
  return mode === 'lowercase' ? withoutCapitals(text) : text;
}
