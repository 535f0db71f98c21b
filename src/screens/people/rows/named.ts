const MOST_LINKS = 6;
const SHORTEST_NAME = 2;

export interface Candidate {
  id: string;
  first: string;
  full: string;
}

const plain = (text: string): string =>
  text
    .toLowerCase()
    .replace(/[^a-z0-9\u00c0-\uffff]+/g, ' ')
    .trim();

/** The ids of those whom a text names: by their full name, or by a first name that nobody else has. */
export function namedIn(text: string, candidates: readonly Candidate[]): string[] {
  const words = ` ${plain(text)} `;
  const holds = (name: string) => words.includes(` ${name} `);
  const people = candidates.map(({ id, first, full }) => ({ id, first: plain(first), full: plain(full) }));
  const theirsAlone = (id: string, first: string) =>
    people.every((other) => other.id === id || other.first !== first);
  const named = people.filter(
    ({ id, first, full }) =>
      first.length >= SHORTEST_NAME && (holds(full) || (holds(first) && theirsAlone(id, first))),
  );
  return [...new Set(named.map(({ id }) => id))].slice(0, MOST_LINKS);
}
