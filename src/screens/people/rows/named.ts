import { nameRe } from '../../../chatkit/name-re';
import { plainName } from '../../../core/basics/text';

const MOST_LINKS = 6;
const SHORTEST_NAME = 2;

export interface Candidate {
  id: string;
  first: string;
  full: string;
}

const NO_LETTERS = /[^\p{L}\p{M}\p{N}]+/gu;

/** By words, and with whole Korean syllables again. */
const plain = (text: string): string =>
  text.split(NO_LETTERS).map(plainName).join(' ').normalize('NFC').trim();

/** The ids of those whom a text names: by their full name, or by a first name that nobody else has. */
export function namedIn(text: string, candidates: readonly Candidate[]): string[] {
  const words = plain(text);
  const holds = (name: string) => nameRe([name]).test(words);
  const people = candidates.map(({ id, first, full }) => ({ id, first: plain(first), full: plain(full) }));
  const theirsAlone = (id: string, first: string) =>
    people.every((other) => other.id === id || other.first !== first);
  const named = people
    .filter(({ first }) => first.length >= SHORTEST_NAME && words.includes(first))
    .filter(({ id, first, full }) => holds(full) || (holds(first) && theirsAlone(id, first)));
  return [...new Set(named.map(({ id }) => id))].slice(0, MOST_LINKS);
}
