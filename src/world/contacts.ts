import { door } from '../core/door';
import { ownerFirst } from '../core/session';

export const noAnswerWords = (): string =>
  `The game didn't say who ${ownerFirst()} knows. Try again in a moment.`;

/** What a screen says in place of "nobody" while the game has not told; empty once it has. */
export const contactsUnreadWords = (): string => (door.people.contactsRead() ? '' : noAnswerWords());
