import { isFace, isStressed, OPENING_STAR } from '../../ai/reply/actions';
import { cutAt } from '../../core/basics/text';
import { LINE_GAP, pattern } from '../pattern';
import { type MaybeText, singleBlanks, textOf } from '../words';

const HIST_MAX = 200;
/** A cut nearer the start would leave too little. */
const HIST_MIN_CUT = 40;

const ANY_MARK = /[*_#]/;
const BOLD = /\*\*([^*]+)\*\*/g;
const STARRED = pattern('gu')`${OPENING_STAR}([^*\n]{1,200})\*`;
const UNDERSCORED = /(?<!\S)_([^_\n]{1,200})_(?!\S)/g;
const HEADING_MARKS = /^#+\s*/gm;
const AROUND_A_LINE_BREAK = pattern('g')`${LINE_GAP}`;
const SENTENCE_ENDS = ['. ', '! ', '? ', '。', '！', '？', '\n'];

// "baby" and "love" are missing on purpose: they are plain words too.
const PET = /babes?|bae|hun|honey|sweetie|sweetheart|darling|cutie/;
const ANY_PET = pattern('i')`${PET}`;
/** Also a pronoun in Dutch and Danish, and a Korean family name: only a comma tells. */
const DOUBTFUL_PET = /bae|hun/;
const PET_START = pattern('i')`^(?!${DOUBTFUL_PET}(?!\s*,))${PET}(?:\s*[,!.]+)?\s+`;
const PET_MID = pattern('i')`,\s*${PET}\s*(?=[,.!?])`;
const PET_END = pattern('i')`(?<!\s)(?:\s*,\s+|\s+(?!${DOUBTFUL_PET}))${PET}(?=[\s.!?,]*$)`;

const withoutActions = (text: string, marked: RegExp): string =>
  text.replace(marked, (block, inner: string, at: number) => {
    if (isFace(inner)) return block;
    return isStressed(text, at, block, inner) ? inner : ' ';
  });

function withoutMarks(text: string): string {
  if (!ANY_MARK.test(text)) return text;
  return [STARRED, UNDERSCORED].reduce(withoutActions, text.replace(BOLD, '$1')).replace(HEADING_MARKS, '');
}

const withBareLineBreaks = (text: string): string =>
  text.includes('\n') ? text.replace(AROUND_A_LINE_BREAK, '\n') : text;

function shortened(text: string): string {
  if (text.length <= HIST_MAX) return text;
  const cut = cutAt(text, HIST_MAX);
  const sentenceEnd = Math.max(...SENTENCE_ENDS.map((end) => cut.lastIndexOf(end)));
  if (sentenceEnd >= HIST_MIN_CUT) return cut.slice(0, sentenceEnd + 1).trim();
  const wordEnd = cut.lastIndexOf(' ');
  return (wordEnd >= HIST_MIN_CUT ? cut.slice(0, wordEnd) : cut).trim();
}

/**
 * An AI-written text as the model sees it later: short and plain, or it keeps answering in the manner of
 * its longest reply. The same text always gives the same result, which a server's prompt cache relies on.
 */
export function historyText(text?: MaybeText): string {
  return shortened(withBareLineBreaks(singleBlanks(withoutMarks(textOf(text)))).trim());
}

/** An older text without its pet names, which a model would otherwise put into every text that follows. */
export function stripPet(given?: MaybeText): string {
  const text = textOf(given);
  const rest = ANY_PET.test(text)
    ? text.replace(PET_START, '').replace(PET_MID, '').replace(PET_END, '')
    : text;
  return singleBlanks(rest).trim() || text;
}
