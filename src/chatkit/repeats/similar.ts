import { distinct, type MaybeText, type Names, textOf } from '../words';
import { contentReader, wordsOf } from './stems';

export type CopyRule = 'same' | 'first words' | 'overlap' | 'phrase';

const NEAR_MIN_WORDS = 3;
const NEAR_FIRST_N = 6;
const NEAR_FIRST_SAME = 5;
const NEAR_LEAD_RUN = 4;
const NEAR_LEAD_OVERLAP = 0.3;
const NEAR_OVERLAP = 0.7;
const NEAR_OVERLAP_MAX = 25;
const NEAR_OVERLAP_MIN = 3;
const NEAR_PHRASE = 5;
const NEAR_PHRASE_CONTENT = 2;

const QUOTED = /"[^"]*"|“[^”]*”/g;

/** A text as the rules compare it. */
interface Reading {
  words: string[];
  content: string[];
  /** Its runs of words that say something. A quoted line is no phrase of the Zoi's own. */
  phrases: string[];
}

type Test = (a: Reading, b: Reading) => boolean;

function readingOf(text: MaybeText, names: Names): Reading {
  const contentOf = contentReader(names);
  const words = wordsOf(text);
  const phrases = wordsOf(textOf(text).replace(QUOTED, ' '))
    .map((_, at, own) => own.slice(at, at + NEAR_PHRASE))
    .filter((run) => run.length === NEAR_PHRASE && contentOf(run).length >= NEAR_PHRASE_CONTENT)
    .map((run) => run.join(' '));
  return { words, content: contentOf(words), phrases };
}

function overlap(a: Reading, b: Reading): number {
  const together = distinct([...a.content, ...b.content]).length;
  return together && (a.content.length + b.content.length - together) / together;
}

/** How many of the first `n` words are the same word in the same place; 0 when a text is shorter. */
function sameAmongFirst(n: number, a: Reading, b: Reading): number {
  if (Math.min(a.words.length, b.words.length) < n) return 0;
  return a.words.slice(0, n).filter((word, at) => word === b.words[at]).length;
}

const isShortAndFull = ({ words, content }: Reading): boolean =>
  words.length < NEAR_OVERLAP_MAX && content.length >= NEAR_OVERLAP_MIN;

const RULES: [CopyRule, Test][] = [
  ['same', (a, b) => a.words.join(' ') === b.words.join(' ')],
  ['first words', (a, b) => sameAmongFirst(NEAR_FIRST_N, a, b) >= NEAR_FIRST_SAME],
  [
    'first words',
    (a, b) => sameAmongFirst(NEAR_LEAD_RUN, a, b) === NEAR_LEAD_RUN && overlap(a, b) >= NEAR_LEAD_OVERLAP,
  ],
  ['overlap', (a, b) => isShortAndFull(a) && isShortAndFull(b) && overlap(a, b) >= NEAR_OVERLAP],
  ['phrase', (a, b) => b.phrases.some((phrase) => a.phrases.includes(phrase))],
];

/** The first rule by which one text is a copy of the other, or "". */
export function similarRule(a: MaybeText, b: MaybeText, names?: Names): CopyRule | '' {
  const one = readingOf(a, names);
  const other = readingOf(b, names);
  if (Math.min(one.words.length, other.words.length) < NEAR_MIN_WORDS) return '';
  return RULES.find(([, met]) => met(one, other))?.[0] ?? '';
}

export const similar = (a: MaybeText, b: MaybeText, names?: Names): boolean =>
  similarRule(a, b, names) !== '';
