import { nearCopies } from '../../../src/chatkit/repeats/copies';
import { wordsOf } from '../../../src/chatkit/repeats/stems';
import { sentencesIn } from './words';

/** Of a line's pairs of neighbouring words, the share that a tacked-on laugh or a left-out word leaves standing. */
const ECHO_SHARE = 0.7;
/** Whoever says "Of course" again need not be repeating themselves. */
const TELLING_WORDS = 3;

export const textsIn = (line: string): string[] => line.split(' | ');

/** The letters in order: the phone's typos swap two of them. */
const withoutTypos = (word: string): string => [...word].sort().join('');

const pairsOf = (text: string): string[] => {
  const words = wordsOf(text).map(withoutTypos);
  return words.slice(1).map((word, at) => `${words[at]} ${word}`);
};

const partsOf = (line: string): string[] =>
  textsIn(line).flatMap((text) => [
    text,
    ...sentencesIn(text).filter((sentence) => wordsOf(sentence).length >= TELLING_WORDS),
  ]);

/** Some sentence of the line is among `texts`, even after the phone has split, joined, cut or misspelt it. */
export function isEchoOf(line: string, texts: string[]): boolean {
  const sent = new Set(pairsOf(texts.join(' ')));
  return partsOf(line)
    .map(pairsOf)
    .some(
      (pairs) =>
        pairs.length > 0 && pairs.filter((pair) => sent.has(pair)).length >= pairs.length * ECHO_SHARE,
    );
}

/** Neither said before, nor so like it that the phone would ask again. */
export const isFresh = (line: string, said: string[], other: string): boolean =>
  !isEchoOf(line, said) && nearCopies(textsIn(line), said, [other], { worn: true }).length === 0;
