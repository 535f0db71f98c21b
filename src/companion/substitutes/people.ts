/*
 * Answers questions about people from the replica, and asks the game first for traits and looks,
 * with the replica's copy as the fallback. Objects are handed out as copies, so a caller cannot
 * change the replica through them.
 */
import { orElse } from '../../core/async';
import type { LooksBrain, Traits } from '../../core/brain/voice';
import type { People } from '../../core/door/types';
import { ask } from '../outbox/ask';
import { copyOf, playedId, replica } from '../replica/record';

export const people: People = {
  // Save 'S1' with Zoi '2' gives 'S1_2'; with nobody played it is empty.
  played: () => (playedId() ? `${replica.session.saveId}_${playedId()}` : ''),
  tooYoung: (id) => Boolean(replica.people.young[id]),
  goneSet: async () => ({ ...replica.people.gone }),
  // The key alone decides, whatever value is stored under it.
  isGone: (id) => id in replica.people.gone,
  // The contacts and their names come with every snapshot.
  askName() {},
  contactsRead: () => true,
  refreshContacts: async () => {},
  romanceAgesOk: () => false,
};

export const traitsOf = async (id: string): Promise<Traits | null> =>
  (await orElse(() => ask('traits', { id: String(id) }), null)) || (copyOf(replica.traits[id]) ?? null);

export const looks: LooksBrain = {
  parts: async (id, name) =>
    (await orElse(() => ask('looks', { id: String(id), name }), null)) ||
    (copyOf(replica.looks[id]) ?? { lasting: '', current: '' }),
};
