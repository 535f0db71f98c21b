import { pattern } from '../pattern';
import { COLON_FACE, type MaybeText, oneLine, textOf } from '../words';

/** A shorter text, such as "ok sounds good", may well be said twice in a chat. */
const REPEAT_MIN_WORDS = 8;

// A model sometimes begins with the punctuation of a word that it dropped.
const STRAY_MARKS = pattern()`^[\s,;:]*?(?=${COLON_FACE}|[^\s,;:])`;
const STRAY_STOP = /^\.\s+/;

const APOSTROPHES = /['’]/g;
const PUNCTUATION = /[!-/:-@[-`{-~“”]+/g;

const cleaned = (text: MaybeText): string => textOf(text).replace(STRAY_MARKS, '').replace(STRAY_STOP, '');

const keyOf = (text: string): string =>
  oneLine(text.toLowerCase().replace(APOSTROPHES, '').replace(PUNCTUATION, ' ')) || text.trim();

/** The last filter of a reply: no text twice in it, and no long text word for word from an earlier turn. */
export function freshTexts(texts: readonly MaybeText[], earlier?: readonly MaybeText[] | null): string[] {
  const earlierKeys = (earlier ?? []).map(textOf).map(keyOf);
  const taken = new Set(earlierKeys.filter((key) => key.split(' ').length >= REPEAT_MIN_WORDS));
  return texts.map(cleaned).filter((text) => {
    const key = keyOf(text);
    return !taken.has(key) && taken.add(key);
  });
}
