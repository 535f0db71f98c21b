/** Which words of a text are misspelled. */
import { matchesOutsideLinks } from '../../chatkit/links';
import { CONTR } from './short-forms';

/** Says whether a word in lower case is right as it is. */
export type IsPlain = (word: string) => boolean;

/** `end` is the place after its last letter, as a caret counts. */
export interface Misspelled {
  start: number;
  end: number;
  word: string;
}

const TOKEN = /[A-Za-z]+(?:['’][A-Za-z]+)*/g;
/** What stands before and after a handle, a tag, a piece of an address or of "café", or the letters of "3rd". */
const NOT_PROSE_BEFORE = /[@#/\\.:_\d\p{L}\p{M}]/u;
const NOT_PROSE_AFTER = /^(?:[/\\@_\d\p{L}\p{M}]|\.[A-Za-z])/u;
const SENTENCE_START = /(?:^|[.!?\r\n])[ \t"'(“]*$/;

const ENDINGS = ['s', 're', 've', 'll', 'm', 'd'];
const IRREGULAR_NOT = ['ain', 'can', 'won', 'shan'];

/** A word as the lists hold it. */
export const asListed = (word: string): string => word.toLowerCase().replace(/’/g, "'");

/** Cuts every run of three or more equal characters down to `length`. */
export const squeeze = (word: string, length: 1 | 2): string =>
  word.replace(/(.)\1{2,}/g, '$1'.repeat(length));

function contractionOk(stem: string, ending: string, isPlain: IsPlain): boolean {
  if (ENDINGS.includes(ending)) return stem === 'i' || isPlain(stem);
  if (ending === 't')
    return IRREGULAR_NOT.includes(stem) || (stem.endsWith('n') && isPlain(stem.slice(0, -1)));
  return stem === 'y' && ending === 'all';
}

/** "sooo", "alll" and "goood" are meant. */
function stretchedOk(word: string, isPlain: IsPlain): boolean {
  const single = squeeze(word, 1);
  return single !== word && [single, single + single.slice(-1), squeeze(word, 2)].some(isPlain);
}

export function isOk(typed: string, isPlain: IsPlain): boolean {
  const word = asListed(typed);
  if (word.length < 2 || isPlain(word)) return true;
  if (CONTR.has(word)) return false;
  const apostrophe = word.indexOf("'");
  return apostrophe > 0
    ? contractionOk(word.slice(0, apostrophe), word.slice(apostrophe + 1), isPlain)
    : stretchedOk(word, isPlain);
}

/** Leaves out addresses, "LOL" and "iPhone", and names: a capital counts as one unless it starts a sentence. */
function isProse(text: string, { start, end, word }: Misspelled): boolean {
  if (NOT_PROSE_BEFORE.test(text.charAt(start - 1)) || NOT_PROSE_AFTER.test(text.slice(end, end + 2)))
    return false;
  if (/[A-Z]/.test(word.slice(1))) return false;
  return !/^[A-Z]/.test(word) || SENTENCE_START.test(text.slice(0, start));
}

/** The word that ends at `skipAt` is still being typed. */
export function check(text: string, skipAt: number, isPlain: IsPlain): Misspelled[] {
  return matchesOutsideLinks(text, TOKEN)
    .map(({ found: word, at: start, end }) => ({ start, end, word }))
    .filter((token) => token.end !== skipAt && !isOk(token.word, isPlain) && isProse(text, token));
}
