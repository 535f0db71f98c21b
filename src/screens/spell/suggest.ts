/** What to offer in place of a misspelled word. */
import { asListed, squeeze } from './check';
import { NEVER_OFFERED } from './more-words';
import { CONTR } from './short-forms';
import type { Ranks } from './word-list';

const LETTERS = 'abcdefghijklmnopqrstuvwxyz';
const MAX_SUGGESTIONS = 5;
const EDITABLE = /^[a-z']{0,40}$/;
/** Words two edits away only fill a short list up, and only for typed words of these lengths. */
const FAR = { upTo: 4, shortest: 4, longest: 12 };
const STARTS_WITH_I = /^i(?:'(?:m|ve|ll|d))?$/;

/** Every text that is one dropped, swapped, replaced or inserted letter away. */
export function edits1(word: string): string[] {
  const edits: string[] = [];
  for (let at = 0; at <= word.length; at++) {
    const [head, tail] = [word.slice(0, at), word.slice(at)];
    if (tail) edits.push(head + tail.slice(1));
    if (tail.length > 1) edits.push(head + tail.charAt(1) + tail.charAt(0) + tail.slice(2));
    if (tail) for (const letter of LETTERS) edits.push(head + letter + tail.slice(1));
    for (const letter of LETTERS) edits.push(head + letter + tail);
  }
  return edits;
}

/** Whether `edits1(from)` holds `to`, for two texts that differ. */
function oneEditAway(from: string, to: string): boolean {
  const grown = to.length - from.length;
  if (Math.abs(grown) > 1) return false;
  let at = 0;
  while (at < from.length && from[at] === to[at]) at++;
  const restsMatch = (inFrom: number, inTo: number) => from.slice(at + inFrom) === to.slice(at + inTo);
  if (grown < 0) return restsMatch(1, 0);
  const typeable = LETTERS.includes(to.charAt(at));
  if (grown > 0) return typeable && restsMatch(0, 1);
  return (
    (typeable && restsMatch(1, 1)) || (from[at] === to[at + 1] && from[at + 1] === to[at] && restsMatch(2, 2))
  );
}

/** A quick sieve: two edits bring in two letters at the most, and take two away at the most. */
function sharesLetters(word: string, other: string): boolean {
  if (Math.abs(word.length - other.length) > 2) return false;
  const mayBeNew = Math.min(2, 2 + other.length - word.length);
  let matchedPlaces = 0;
  let newLetters = 0;
  for (let at = 0; at < other.length && newLetters <= mayBeNew; at++) {
    let place = word.indexOf(other.charAt(at));
    while (place >= 0 && matchedPlaces & (1 << place)) place = word.indexOf(other.charAt(at), place + 1);
    if (place < 0) newLetters++;
    else matchedPlaces |= 1 << place;
  }
  return newLetters <= mayBeNew;
}

/** Goes down the list from the most common word, which costs far less than making half a million texts. */
function addTwoEditsAway(word: string, ranks: Ranks, found: Set<string>): void {
  const near = edits1(word);
  for (const listed of ranks.keys()) {
    if (found.size >= FAR.upTo) return;
    if (NEVER_OFFERED.has(listed)) continue;
    if (sharesLetters(word, listed) && near.some((edit) => oneEditAway(edit, listed))) found.add(listed);
  }
}

function candidates(word: string, ranks: Ranks): Set<string> {
  const found = new Set<string>();
  const isOffered = (text: string) => ranks.has(text) && !NEVER_OFFERED.has(text);
  const fix = CONTR.get(word);
  if (fix) found.add(fix);
  const unstretched = squeeze(word, 2);
  if (unstretched !== word && isOffered(unstretched)) found.add(unstretched);
  if (!EDITABLE.test(word)) return found;

  const rankOf = (listed: string) => ranks.get(listed) ?? 0;
  const near = edits1(word).filter(isOffered);
  for (const listed of near.sort((a, b) => rankOf(a) - rankOf(b))) found.add(listed);
  if (word.length >= FAR.shortest && word.length <= FAR.longest) addTwoEditsAway(word, ranks, found);
  return found;
}

/** Gives a suggestion the capitals of the word that was typed. */
function fitCase(suggestion: string, typed: string): string {
  if (typed.length > 1 && typed === typed.toUpperCase()) return suggestion.toUpperCase();
  const capital = /^[A-Z]/.test(typed) || STARTS_WITH_I.test(suggestion);
  return capital ? suggestion.charAt(0).toUpperCase() + suggestion.slice(1) : suggestion;
}

/** The best first. Only listed words are offered, never learned ones. */
export const suggest = (typed: string, ranks: Ranks): string[] =>
  [...candidates(asListed(typed), ranks)].slice(0, MAX_SUGGESTIONS).map((word) => fitCase(word, typed));
