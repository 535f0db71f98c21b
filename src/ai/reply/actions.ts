const STARRED = /(?<!\*)\*([^*\r\n]{1,600})\*(?!\*)/g;
const WORD_BEFORE = /\w[^\w\r\n]*$/;
const WORD_AFTER = /^[^\w\r\n]*\w/;
const EMPHASIS_MAX_WORDS = 3;

function isEmphasis(words: string, before: string, after: string): boolean {
  const short = words.trim().split(/\s+/).length <= EMPHASIS_MAX_WORDS;
  return short && WORD_BEFORE.test(before) && WORD_AFTER.test(after);
}

/** Takes narrated *actions* out of a text. A few starred words inside a sentence are emphasis, and stay. */
export function dropActions(text: string): string {
  return text
    .replace(STARRED, (starred, words: string, at: number) =>
      isEmphasis(words, text.slice(0, at), text.slice(at + starred.length)) ? starred : ' ',
    )
    .replace(/[ \t]+/g, ' ')
    .replace(/^ | $/gm, '')
    .trim();
}
