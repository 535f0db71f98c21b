import { LETTER } from '../core/basics/text';
import { literal, pattern } from './pattern';

/** Chinese and Japanese set no blanks between words, so any word may stand beside a name. */
const UNSPACED = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}]$/u;
/** A katakana word ends where the script changes: "サラダ" is a salad and no Sara. */
const KATAKANA = /[\p{Script=Katakana}ー]/u;
const HANGUL = /\p{Script=Hangul}$/u;

const END = pattern('u')`(?!${LETTER})`;
const TITLES = /이|씨|님|형|오빠|누나|언니/;
const PARTICLES =
  /[가는은를을랑와과도만의야아네요]|한테서?|에게서?|께|밖에|[였었]어|하고|보다|처럼|까지|부터|라고|라는|인데/;
/** "민준이랑" is "with Minjun", but "지우개" is an eraser and no Jiwoo. */
const KOREAN_END = pattern('u')`(?=${TITLES}?${PARTICLES}*${END})`;

/** Korean, Chinese and Japanese names are short, and their last name stands first and without a blank. */
export const isEastAsian = (name: string): boolean => UNSPACED.test(name) || HANGUL.test(name);

/** A phone's "ı" and "İ" are no small and large "I" to a pattern, but Turkish players type either. */
const spelled = (name: string): string => literal(name).replace(/[iıİ]/gi, '[iıİ]');

function written(name: string): RegExp {
  const orders = isEastAsian(name) ? [name, name.split(' ').reverse().join('')] : [name];
  if (KATAKANA.test(name)) return pattern('u')`(?<!${KATAKANA})${orders.map(spelled)}(?!${KATAKANA})`;
  if (UNSPACED.test(name)) return pattern('u')`${orders.map(spelled)}`;
  return pattern('u')`(?<!${LETTER})${orders.map(spelled)}${HANGUL.test(name) ? KOREAN_END : END}`;
}

/** Finds any of these first or full names as a word of its own, with no letter of any script beside it. */
export const nameRe = (names: readonly string[]): RegExp => pattern('iu')`${names.map(written)}`;
