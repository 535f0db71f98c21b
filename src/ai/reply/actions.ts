const STARRED = /(?<!\*)\*([^*\r\n]{1,600})\*(?!\*)/g;
const WORD_BEFORE = /\w[^\w\r\n]*$/;
const WORD_AFTER = /^[^\w\r\n]*\w/;
const EMPHASIS_MAX_WORDS = 3;
/** How far the words beside a star may be. A model caught in a loop sends thousands of stars. */
const REACH = 200;

function isEmphasis(words: string, before: string, after: string): boolean {
  const short = words.trim().split(/\s+/).length <= EMPHASIS_MAX_WORDS;
  return short && WORD_BEFORE.test(before) && WORD_AFTER.test(after);
}

const before = (text: string, at: number): string => text.slice(Math.max(at - REACH, 0), at);
const after = (text: string, at: number): string => text.slice(at, at + REACH);

/** Takes narrated *actions* out of a text. A few starred words inside a sentence are emphasis, and stay. */
export function dropActions(text: string): string {
  return text
    .replace(STARRED, (starred, words: string, at: number) =>
      isEmphasis(words, before(text, at), after(text, at + starred.length)) ? starred : ' ',
    )
    .replace(/[ \t]+/g, ' ')
    .replace(/^ | $/gm, '')
    .trim();
}
