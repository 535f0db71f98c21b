import { LETTER } from '../../core/basics/text';

/** A star that may open marked words. After a letter it hides the next one, as in "sh*t", and after a digit it multiplies. */
export const OPENING_STAR = /(?<![\p{Script=Latin}\p{Script=Cyrillic}\d]\*?)\*/u;
const STARRED = new RegExp(String.raw`(?<!\*)${OPENING_STAR.source}([^*\r\n]{1,600})\*(?!\*)`, 'gu');
const STRESS_MAX_WORDS = 3;
/** How far the words beside a mark may be. A model caught in a loop sends thousands of marks. */
const REACH = 200;
/** Many languages begin a sentence with its "not", which would else pass for an action: "*Не* приду". */
const NEGATIONS = new Set(
  `no not never none nein nicht nie niemals kein keine non pas jamais mai nunca jamás não nee niet geen nooit
  nigdy hayır hiç asla нет не никогда 안 못 아니 절대 不 没 沒 别 別 絶対 لا لن لم`.split(/\s+/),
);

/** Whether what stands between two marks is a typed face, such as the "^_^" of "(*^_^*)", and no words. */
export const isFace = (marked: string): boolean => !/^\s*\p{L}|\p{L}{2}|\p{N}/u.test(marked);

/** A face, a number and a "not" are no action, wherever they stand. */
export const isNoAction = (marked: string): boolean =>
  isFace(marked) || !/\p{L}/u.test(marked) || NEGATIONS.has(marked.trim().toLowerCase());

/**
 * Whether marked words, found at that place, stay in the text: a few stressed ones inside a line, or what is no
 * action anywhere.
 */
export function isStressed(text: string, at: number, marked: string, words: string): boolean {
  if (isNoAction(words)) return true;
  const end = at + marked.length;
  const [before = ''] = text
    .slice(Math.max(at - REACH, 0), at)
    .split(/[\r\n]/)
    .slice(-1);
  const [after = ''] = text.slice(end, end + REACH).split(/[\r\n]/, 1);
  return words.trim().split(/\s+/).length <= STRESS_MAX_WORDS && LETTER.test(before) && LETTER.test(after);
}

/** Takes narrated *actions* out of a text. */
export function dropActions(text: string): string {
  return text
    .replace(STARRED, (starred, words: string, at: number) =>
      isStressed(text, at, starred, words) ? starred : ' ',
    )
    .replace(/[ \t]+/g, ' ')
    .replace(/^ | $/gm, '')
    .trim();
}
