import { LETTER } from '../../core/basics/text';

const STARRED = /(?<!\*)\*([^*\r\n]{1,600})\*(?!\*)/g;
const STRESS_MAX_WORDS = 3;
/** How far the words beside a mark may be. A model caught in a loop sends thousands of marks. */
const REACH = 200;

/** Whether marked words, found at that place, are stressed: a few of them inside a line. Any other are an action. */
export function isStressed(text: string, at: number, marked: string, words: string): boolean {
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
