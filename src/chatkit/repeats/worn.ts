/*
 * Finds the words and faces that a chat has used too often lately. Each text is first turned into
 * tokens, meaningful stems for words and symbol-shaped chunks for faces, and both kinds then pass
 * through the same count over the newest texts. Nothing is kept between calls.
 */
import { LETTER } from '../../core/basics/text';
import { pattern } from '../pattern';
import { distinct, type MaybeText, type Names, textOf } from '../words';
import { contentReader, wordsOf } from './stems';

const LOOK_BACK = 8;
const MIN_TEXTS = 5;
const MIN_USES = 3;
const WORN_SHARE = 0.4;

const FINAL_STOPS = /(?<![.,!?])[.,!?]+$/;
const KNOWN_FACE = /^(?:xd|<3)$/i;
const FACE_PART = /[:;=^_<>~@*]/;
const EYES_OR_MOUTH = /[_^]/;
const ONLY_PUNCTUATION = /^[.:;,!?-]+$/;
/** "네~" is a "yes" that lingers. */
const DRAWN_OUT = pattern('u')`^${LETTER}+~+$`;
const ANY_LETTER = pattern('gu')`${LETTER}`;

const countOf = (kind: RegExp, text: string): number => text.match(kind)?.length ?? 0;

/** Goes by shape rather than by a list, so that any face is found. */
function isFace(chunk: string): boolean {
  if (chunk.length < 2 || chunk.length > 10) return false;
  if (KNOWN_FACE.test(chunk)) return true;
  if (!FACE_PART.test(chunk) || ONLY_PUNCTUATION.test(chunk) || DRAWN_OUT.test(chunk)) return false;
  const letters = countOf(ANY_LETTER, chunk);
  const mostlySymbols = letters * 2 <= chunk.length;
  // "o_O" has two letters in three characters, so it is not mostly symbols; its underscore lets it
  // through. "на_связи" has an underscore too, but far more than two letters.
  return (mostlySymbols && letters <= 3) || (EYES_OR_MOUTH.test(chunk) && letters <= 2);
}

export const faceTokens = (text?: MaybeText): string[] =>
  textOf(text)
    .split(/\s+/)
    .map((chunk) => chunk.replace(FINAL_STOPS, ''))
    .filter(isFace);

/** What turns up in too many of the newest texts. */
function wornOut(earlier: readonly MaybeText[], usedIn: (text: MaybeText) => string[]): string[] {
  const uses = earlier.slice(-LOOK_BACK).map(usedIn);
  if (uses.length < MIN_TEXTS) return [];
  // Five texts need three uses, as 40% would be only two; eight need four, from 3.2 rounded up. A
  // text counts once, however often it holds the token.
  const need = Math.max(MIN_USES, Math.ceil(uses.length * WORN_SHARE));
  return distinct(uses.flat()).filter((token) => uses.filter((used) => used.includes(token)).length >= need);
}

export function wornWords(earlier: readonly MaybeText[], names?: Names): string[] {
  const contentOf = contentReader(names);
  return wornOut(earlier, (text) => contentOf(wordsOf(text)));
}

export const wornFaces = (earlier: readonly MaybeText[]): string[] => wornOut(earlier, faceTokens);
