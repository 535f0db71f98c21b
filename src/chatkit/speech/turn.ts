import { withoutThinking } from '../../ai/inline-thinking';
import { SENTENCE_END } from '../../core/basics/text';
import { pattern } from '../pattern';
import { ABBREVIATION_ABROAD } from '../style/sentences';
import { callStyle, type StyleOptions } from './style';

export const CALL_WORDS = 40;
const CALL_SENTENCES = 4;
/** Even a first sentence is cut when it has more words than this. */
const CALL_LONE = 70;
/** A greeting with a name does not count as one of the turn's sentences. */
const SHORT_SENTENCE = 3;
const QUESTION_GRACE = 8;

/** A day of the month, but no year and no "18:30". */
const DAY = /(?<![\d:])\d\d?/;
const STOP_WITHIN = pattern('u')`${[DAY, ABBREVIATION_ABROAD]}$`;
const QUESTION = /[?？؟]["')\]”」]*$/;
const SPELLED = /[\p{L}\p{N}]/u;
/** Where no spaces part the words, this many characters make one. */
const UNSPACED = [
  { written: /[\u3040-\u30FF\u3400-\u9FFF\uAC00-\uD7AF]/g, perWord: 2 },
  { written: /[\p{Script=Thai}\p{Script=Lao}\p{Script=Khmer}\p{Script=Myanmar}]/gu, perWord: 4 },
];

interface TurnOptions extends StyleOptions {
  /** The most words a turn may have; 0 for no cap. */
  words?: number;
}

interface CallTurn {
  /** What is said of the turn's next piece. */
  take(piece: string | null | undefined): string;
  /** Whether anything was left out. */
  cut(): boolean;
  full(): boolean;
  words(): number;
}

/** Where the sentences of a text end. Outside English "24." is "24th", and "z.B." is "e.g.". */
export function sentenceEnds(text: string, english = true): number[] {
  const goesOn = (mark: string, before: string) => mark.startsWith('.') && STOP_WITHIN.test(before);
  return [...text.matchAll(SENTENCE_END)].flatMap(({ 0: mark, index = 0 }) =>
    !english && goesOn(mark, text.slice(0, index)) ? [] : index + mark.length,
  );
}

export function callSentences(text: string | null | undefined, english?: boolean): string[] {
  const whole = (text ?? '').trim();
  const ends = sentenceEnds(whole, english);
  return [0, ...ends].map((start, i) => whole.slice(start, ends[i]).trim()).filter(Boolean);
}

function wordsIn(text: string): number {
  let [spaced, unspaced] = [text, 0];
  for (const { written, perWord } of UNSPACED) {
    unspaced += (text.match(written)?.length ?? 0) / perWord;
    spaced = spaced.replace(written, '');
  }
  return spaced.split(/\s+/).filter((token) => SPELLED.test(token)).length + Math.ceil(unspaced);
}

function cutShort(sentence: string, cap: number): string {
  let start = '';
  for (const piece of sentence.split(/(?<=[\s，、])/)) {
    if (start && wordsIn(start + piece) > cap) break;
    start += piece;
  }
  const pause = Math.max(start.lastIndexOf(','), start.lastIndexOf(';'));
  return `${(pause > start.length / 3 ? start.slice(0, pause) : start).replace(/[\s,;:，、]+$/, '')}.`;
}

/** Holds one turn of a call to a few spoken sentences and one question, and cuts only between sentences. */
export function callTurn(options?: TurnOptions): CallTurn {
  const cap = options?.words ?? CALL_WORDS;
  const turn = {
    laughed: false,
    started: false,
    asked: false,
    words: 0,
    sentences: 0,
    cut: false,
    full: false,
  };

  function overflows(words: number, question: boolean): boolean {
    if (!turn.started) return words > CALL_LONE;
    if (words > SHORT_SENTENCE && turn.sentences >= CALL_SENTENCES) return true;
    return turn.words + words > cap + (question ? QUESTION_GRACE : 0);
  }

  function count(said: string): string {
    const words = wordsIn(said);
    turn.started = true;
    turn.words += words;
    if (words > SHORT_SENTENCE) turn.sentences++;
    if (cap > 0 && turn.words >= cap) turn.full = true;
    return said;
  }

  function say(sentence: string): string {
    const question = QUESTION.test(sentence);
    if (turn.full || (question && turn.asked)) {
      turn.cut = true;
      return '';
    }
    if (overflows(wordsIn(sentence), question)) {
      Object.assign(turn, { cut: true, full: true });
      return turn.started ? '' : count(cutShort(sentence, cap));
    }
    turn.asked ||= question;
    return count(sentence);
  }

  return {
    take(piece) {
      const styled = callStyle(piece, turn, options);
      return cap === 0
        ? count(styled)
        : callSentences(styled, options?.english).map(say).filter(Boolean).join(' ');
    },
    cut: () => turn.cut,
    full: () => turn.full,
    words: () => turn.words,
  };
}

/** What is said of a reply that came whole. */
export const callTrim = (text: string | null | undefined, options?: TurnOptions): string =>
  callTurn(options).take(withoutThinking(text));
