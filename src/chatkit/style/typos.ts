import { type Match, matchesOutsideLinks } from '../links';
import { pattern } from '../pattern';
import { listOf, type Names } from '../words';
import { pickOf } from './random';

const LETTER = /[\p{L}\p{M}\p{N}_]/u;
/** Whole to its last letter, so that the correction is a word: never "wouldn" or "glicherweise". */
const PLAIN_LONG_WORD = pattern('gu')`(?<![@#]|${LETTER})[a-z]{5,}(?!['’]?${LETTER})`;

/** The words that a slip of the thumb may hit: never a name, a handle, a hashtag or a piece of a link. */
export function typoCandidates(text: string, names: Names): Match[] {
  const spared = listOf(names).join(' ').toLowerCase().split(/\s+/);
  return matchesOutsideLinks(text, PLAIN_LONG_WORD).filter(({ found }) => !spared.includes(found));
}

/** Two neighbouring letters swapped; the first letter never moves. */
function mistyped(word: string, draw: number): string {
  let i = 1 + Math.floor((draw * 1000) % (word.length - 2));
  if (word[i] === word[i + 1]) i += i > 1 ? -1 : 1;
  return word.slice(0, i) + word.charAt(i + 1) + word.charAt(i) + word.slice(i + 2);
}

/** The text with a typo in one of its candidates, and that word as it was meant. One draw decides both. */
export function withTypo(text: string, names: Names, draw: number): { text: string; meant: string } {
  const { found, at, end } = pickOf(typoCandidates(text, names), draw);
  return { text: text.slice(0, at) + mistyped(found, draw) + text.slice(end), meant: found };
}
