import type { Contact } from '../core/session';

/** The first that matches holds: a "Best Friend" is not just a friend. */
const KINDS = [
  ['rival', /rival|enem|nemesis|dislike|foe/i],
  ['partner', /partner|spouse|husband|wife|lover|boyfriend|girlfriend|fianc|sweetheart/i],
  ['best', /best\s*friend|bff/i],
  [
    'family',
    /family|sister|brother|mother|father|mom|dad|parent|sibling|\bson\b|daughter|child|grand|aunt|uncle|cousin/i,
  ],
  ['friend', /friend/i],
  ['stranger', /^(stranger)?$/i],
] as const;

/** The game's own label of a tie, also where the phone hides it as stale. */
export const gameLabel = (contact: Contact): string => contact.game_label || contact.relationship_label || '';

/** The kind of tie that an English label names. */
export const proKind = (label: string): (typeof KINDS)[number][0] | '' =>
  KINDS.find(([, words]) => words.test(label.trim()))?.[0] ?? '';
