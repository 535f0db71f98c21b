import { LETTER } from '../../core/basics/text';
import { pattern } from '../pattern';
import { distinct, listOf, type MaybeText, type Names, textOf } from '../words';

/** The little words, which say nothing about what a text is about. */
const NEAR_STOP = new Set(
  `a an the and or but so to of in on at for with from by as is am are was were be been it its this that these
  those i me my you your we us our he she they them his her their im ill ive id youre hey hi hello yo oh ah um
  uh just really very too also then than there here what whats how do does did dont t re m s ll ve d can will
  would could should have has had not no yes yeah ok okay haha lol hehe`.split(/\s+/),
);

const WORD = pattern('gu')`${LETTER}+`;

export const wordsOf = (text: MaybeText): string[] => textOf(text).toLowerCase().match(WORD) ?? [];

const stemOf = (word: string): string => (word.length > 3 ? word.replace(/s$/, '') : word);

/** Gives the stems of the meaningful words in a list, each once. Names recur in any chat, so they are left out. */
export function contentReader(names: Names): (words: string[]) => string[] {
  const nameWords = listOf(names).flatMap(wordsOf);
  const skipped = new Set([...nameWords, ...nameWords.map(stemOf)]);
  const carries = (word: string) => !NEAR_STOP.has(word) && !skipped.has(word) && !skipped.has(stemOf(word));
  return (words) => distinct(words.filter(carries).map(stemOf));
}
