import type { Relationship } from '../core/commands/relationships';
import type { KnownPerson } from '../core/session';

export type Group = KnownPerson['group'];

/** In the order in which Contacts shows them. */
export const GROUPS: readonly (readonly [key: Group, title: string])[] = [
  ['family', 'Family'],
  ['romance', 'Romance'],
  ['friends', 'Friends'],
  ['work', 'Work'],
  ['bad', 'Not on good terms'],
  ['known', 'Acquaintances'],
];

/** A value this far from zero makes somebody more than an acquaintance. */
const COUNTS_FROM = 5;

/** On equal values the earlier one wins. */
const SOCIAL_KINDS = [
  ['Romance', 'romance'],
  ['Friendship', 'friends'],
  ['Business', 'work'],
] as const;

/** Which group of Contacts somebody belongs to, and their rank in it. */
export function groupOf({ stats, is_family }: Relationship): { key: Group; score: number } {
  const of = (kind: string): number => Number(stats?.[kind]?.value) || 0;
  const social = SOCIAL_KINDS.map(([kind, key]) => ({ key, score: of(kind) }));
  const best = social.reduce((one, other) => (other.score > one.score ? other : one));
  const low = Math.min(of('Family'), ...social.map(({ score }) => score));
  if (is_family) return { key: 'family', score: Math.max(best.score, of('Family')) };
  if (best.score >= COUNTS_FROM) return best;
  return low <= -COUNTS_FROM ? { key: 'bad', score: -low } : { key: 'known', score: best.score };
}
