import { nearCopies } from '../../../src/chatkit/repeats/copies';
import { wordsOf } from '../../../src/chatkit/repeats/stems';

/** Of a line's pairs of neighbouring words, the share that a typo or a tacked-on laugh leaves standing. */
const ECHO_SHARE = 0.7;

export const textsIn = (line: string): string[] => line.split(' | ');

const pairsOf = (text: string): string[] => {
  const words = wordsOf(text);
  return words.slice(1).map((word, at) => `${words[at]} ${word}`);
};

/** Some text of the line is among `texts`, even after the phone has split, joined or misspelt it. */
export function isEchoOf(line: string, texts: string[]): boolean {
  const sent = new Set(pairsOf(texts.join(' ')));
  return textsIn(line)
    .map(pairsOf)
    .some(
      (pairs) =>
        pairs.length > 0 && pairs.filter((pair) => sent.has(pair)).length >= pairs.length * ECHO_SHARE,
    );
}

/** Neither said before, nor so like it that the phone would ask again. */
export const isFresh = (line: string, said: string[], other: string): boolean =>
  !isEchoOf(line, said) && nearCopies(textsIn(line), said, [other], { worn: true }).length === 0;
