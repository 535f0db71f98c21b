import { isRecord } from '../../core/basics/text';
import type { Contact } from '../../core/session';

/** For trying layouts in a plain browser. */
export const SAMPLE: readonly Contact[] = [
  {
    entity_id: -1,
    first_name: 'Ellis',
    last_name: 'Moon',
    relationship_label: 'Friend',
    job_name: 'Barista',
    current_site: 'Corner Cafe',
  },
  {
    entity_id: -2,
    first_name: 'Noor',
    last_name: 'Vale',
    relationship_label: 'Sister',
    job_name: 'Nurse',
    current_site: 'Home',
  },
  { entity_id: -3, first_name: 'Theo', last_name: 'Lind' },
];

/**
 * The numbers in a Zoi's own phone, in its order, each with the game's flag. Its keys read
 * "(Value=102)". Null when the answer holds no such map.
 */
export function phoneNumbers(answer: unknown): Map<string, unknown> | null {
  const outer = isRecord(answer) ? answer.contactMap : null;
  const numbers = isRecord(outer) && isRecord(outer.contactMap) ? outer.contactMap : outer;
  if (!isRecord(numbers)) return null;
  const flags = new Map<string, unknown>();
  for (const [key, flag] of Object.entries(numbers)) {
    const id = key.match(/\d+/)?.[0];
    if (id) flags.set(id, flag);
  }
  return flags;
}

/** Dots and blanks are the game's way of saying that there is no relationship yet. */
export const withCleanLabel = (contact: Contact): Contact =>
  /^[.…\s]+$/.test(contact.relationship_label ?? '') ? { ...contact, relationship_label: '' } : contact;

/** Changes exactly when the list would be drawn differently. */
export const signatureOf = (contacts: readonly Contact[]): string =>
  JSON.stringify(contacts.map((c) => [c.entity_id, c.relationship_label, c.current_site, c.nimbla]));
