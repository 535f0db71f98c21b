import { fullName } from '../core/basics/text';
import { door } from '../core/door';
import type { Conversation } from '../core/records/conversation';
import { contactById, firstNameIn, knownOwnerName, session } from '../core/session';

function knownName(conv: Conversation | null, id: string): string {
  const contact = contactById(id);
  if (contact) return fullName(contact);
  const cached = session.nameCache[id] || '';
  if (id === session.ownerId) return knownOwnerName() || cached;
  return conv?.names[id] || session.known[id]?.name || cached;
}

const UNKNOWN = 'Unknown';

/** The real full name, which is what the AI is given. */
export function nameIn(conv: Conversation | null, id: string): string {
  const name = knownName(conv, id);
  if (name) return name;
  if (id === session.ownerId) return session.ownerName;
  door.people.askName(id);
  return UNKNOWN;
}

/** False for somebody whom no read has named yet. */
export const isNamed = (id: string): boolean => nameIn(null, id) !== UNKNOWN;

export const firstName = (conv: Conversation | null, id: string): string => firstNameIn(nameIn(conv, id));

/** The name a screen shows: the played Zoi's nickname for them comes first. */
export const shownName = (conv: Conversation | null, id: string): string =>
  (session.ownerId && door.memory.nickname(session.ownerId, id)) || nameIn(conv, id);

/** Names the two in a chat that was begun without opening it here. */
export function noteNames(conv: Conversation): void {
  for (const id of conv.ids) {
    const name = conv.names[id] || knownName(conv, id);
    if (name) conv.names[id] = name;
  }
}

/** The chat keeps who the two are, for the day the contact is gone, and is no longer unread. */
export function noteEntered(conv: Conversation, other: string): void {
  const me = session.ownerId ?? '';
  const contact = contactById(other);
  if (contact) conv.names[other] = fullName(contact);
  if (contact?.portrait_url) conv.portraits[other] = contact.portrait_url;
  conv.names[me] = nameIn(conv, me);
  conv.unread[me] = false;
}
