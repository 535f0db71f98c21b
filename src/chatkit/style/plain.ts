import { LETTER } from '../../core/basics/text';
import { matchesOutsideLinks, replaceOutsideLinks } from '../links';
import { LEADING_SPACE, pattern, wholeWords } from '../pattern';
import { BLANK_BEFORE_A_MARK, COLON_FACE, foldBlanks, type MaybeText, textOf } from '../words';
import { ABBREVIATION_ABROAD } from './sentences';

interface PlainOptions {
  /** "period" writes a dash as a full stop; anything else as a comma. */
  dash?: MaybeText;
  /** The Zoi trails off: a hanging dash becomes "...". */
  dots?: boolean;
}

type Rewrite = readonly [pattern: RegExp, replacement: string | ((found: string) => string)];

/** Of these the same stands on both sides of a range: "at 5pm — 3 of us" and "got 3 — $5 each" are none. */
const RANGE_ENDS = [
  /\d/,
  /\p{Sc}[\d.,]{1,9}k?/u,
  /\d[\d.,]{0,9}(?:\s?[%°\p{Sc}]|k\b)/u,
  /\d[\d:.]{0,4}\s?(?:(?:[ap]m|h)\b|[ap]\.m\.)/,
];
const inRange = (dash: RegExp): RegExp =>
  pattern('giu')`${RANGE_ENDS.map((end) => pattern('u')`(?<=${end})${dash}(?=${end})`)}`;

const KEYBOARD_MARKS: Rewrite[] = [
  [/[\u2018-\u201B\u2032]/g, "'"],
  [/[\u201C-\u201F\u2033]/g, '"'],
  [/\u2026/g, '...'],
  [inRange(/\s*[–—]\s*/), '-'],
];

const MARK = /[,.;:!?]/;
const DASH = /(?<![–—])[–—]+|(?<!-)-{2,}/;
const SPACED_DASH = pattern('g')`${LEADING_SPACE}${DASH}\s*`;
const HANGING_DASH = pattern('g')`${SPACED_DASH}$`;
const OPENING_DASH = pattern('g')`^${SPACED_DASH}`;
const DASH_AFTER_A_MARK = pattern('g')`(?<=${MARK})${SPACED_DASH}`;
const DASH_BEFORE_A_MARK = pattern('g')`${SPACED_DASH}(?=${MARK})`;
const SPACED_HYPHEN = /[ \t]+-[ \t]+/;
const HYPHEN_AS_DASH = pattern('giu')`(?<=\S)(?!${inRange(SPACED_HYPHEN)})${SPACED_HYPHEN}(?=\S)`;
const SMALL_SENTENCE_START = pattern('gu')`(?<=\.)(?<!${ABBREVIATION_ABROAD}\.)\s+\p{Ll}`;
const CYRILLIC = /\p{Script=Cyrillic}/u;
/** In Russian a dash is often the word "is": "Я — твоя сестра". */
const KEPT_DASHES: Rewrite[] = [[SPACED_DASH, ' - ']];

const AI_DROP = [
  // "Of course not" is the answer itself.
  /^(?:certainly|absolutely|indeed|of course|great question)(?!\s+not\b)[,!.]?\s+(?=\S)/gi,
  /\b(?:it'?s worth noting that|(?:that being said|with that said|needless to say|in conclusion),?)\s+/gi,
];

const AI_SWAP = Object.entries({
  delve: 'dig',
  delves: 'digs',
  delved: 'dug',
  delving: 'digging',
  // With an s these two are everyday French.
  utilize: 'use',
  utilizes: 'uses',
  'utili[sz]ed': 'used',
  'utili[sz]ing': 'using',
}).map(([word, plain]): Rewrite => [wholeWords(word, 'gi'), plain]);

const STRAY_OPENING_MARK = pattern()`^(?!${COLON_FACE})[,;:]\s*`;

function dashRewrites({ dash, dots }: PlainOptions): Rewrite[] {
  const pause = dash === 'period' ? '. ' : ', ';
  const rewrites: Rewrite[] = [
    [HANGING_DASH, dots ? '...' : ''],
    [OPENING_DASH, ''],
    [DASH_AFTER_A_MARK, ' '],
    [DASH_BEFORE_A_MARK, ''],
    [SPACED_DASH, pause],
    [HYPHEN_AS_DASH, pause],
  ];
  if (dash === 'period') rewrites.push([SMALL_SENTENCE_START, (found) => ` ${found.trim().toUpperCase()}`]);
  return rewrites;
}

const rewrite = (text: string, [found, replacement]: Rewrite): string =>
  replaceOutsideLinks(text, found, replacement);

/** Drops the phrase once, unless it is all that the text says. */
function dropPhrase(text: string, phrase: RegExp): string {
  const [first] = matchesOutsideLinks(text, phrase);
  const rest = first ? text.slice(0, first.at) + text.slice(first.end) : text;
  return LETTER.test(rest) ? rest : text;
}

/** The text as somebody would type it on a phone: no long dashes, no curly quotes, no assistant's phrases. */
export function plainType(text: MaybeText, options: PlainOptions = {}): string {
  const written = textOf(text);
  const dashes = CYRILLIC.test(written) ? KEPT_DASHES : dashRewrites(options);
  const typed = [...KEYBOARD_MARKS, ...dashes].reduce(rewrite, written);
  const plain = AI_SWAP.reduce(rewrite, AI_DROP.reduce(dropPhrase, typed));
  return foldBlanks(plain).replace(BLANK_BEFORE_A_MARK, '').replace(STRAY_OPENING_MARK, '').trim();
}
