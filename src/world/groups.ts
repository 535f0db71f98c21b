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

/** A value nearer to zero than this says nothing. */
const TELLING = 5;

/** Where a person belongs, and the score by which that group is sorted. */
export function groupOf({ stats, is_family }: Relationship): { key: Group; score: number } {
  const [romance = 0, friends = 0, work = 0, family = 0] = [
    'Romance',
    'Friendship',
    'Business',
    'Family',
  ].map((kind) => {
    const value = stats?.[kind]?.value;
    return typeof value === 'number' ? value : 0;
  });
  const best = Math.max(romance, friends, work);
  const low = Math.min(romance, friends, work, family);
  if (is_family) return { key: 'family', score: Math.max(best, family) };
  if (best < TELLING) return low <= -TELLING ? { key: 'bad', score: -low } : { key: 'known', score: best };
  if (best === romance) return { key: 'romance', score: best };
  return { key: best === friends ? 'friends' : 'work', score: best };
}
