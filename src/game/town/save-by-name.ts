/*
 * Turns a name into a saved number. The name is matched against the people the Zoi knows, one
 * clear match is stored through `HalcyraMemory`, and the contacts are read again if the Zoi is the
 * played one.
 */
import { sameLoad } from '../../core/async';
import { fullName, fullNames, isZoi, plainName } from '../../core/basics/text';
import { call } from '../../core/command';
import type { Relationship } from '../../core/commands/relationships';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { contactById, session } from '../../core/session';
import { dropPeopleRead } from '../../screens/people/people-read';
import { refreshContacts } from './contacts';
import { tooYoung } from './world';

/** By the full name in either order, else by the whole first name: "Maria Clara" is not any Maria. */
function named(people: Relationship[], wanted: string): Relationship[] {
  // "Ana Rocha" fits one full name and ends the search there; "Ana" fits none, so first names are
  // compared and both Anas come back.
  const whole = people.filter((person) => fullNames(person).map(plainName).includes(wanted));
  return whole.length ? whole : people.filter(({ first_name = '' }) => plainName(first_name) === wanted);
}

/** A Zoi saves the number of someone they know, when exactly one of them has that name. */
export async function saveByName(zoi: string, name: string): Promise<void> {
  const wanted = plainName(String(name ?? ''));
  if (!services.HalcyraMemory || !wanted || !isZoi(zoi)) return;
  const inSameLoad = sameLoad();
  const answer = await call('relationships.list', {
    owner_id: Number(zoi),
  });
  // The ids in the answer belong to the save it was asked in, so nothing is stored after another
  // load.
  if (!inSameLoad()) return;
  const matches = named(answer?.relationships ?? [], wanted);
  const [match] = matches;
  if (!match || matches.length > 1) {
    const words = 'the Zoi wanted to save a number, but no one they know matches';
    log.info('contacts', words, { name, matches: matches.length });
    return;
  }
  const person = String(match.target_id);
  const played = String(zoi) === session.ownerId;
  // The session holds the played Zoi's contacts only, so the check for a known number is made for
  // that Zoi alone.
  if (tooYoung(person) || tooYoung(zoi) || (played && contactById(person))) return;
  if (!services.HalcyraMemory.saveContact(String(zoi), person, 'zoi')) return;
  log.info('contacts', `saved ${fullName(match)}'s number (from Talk)`, { owner: zoi });
  dropPeopleRead();
  if (played) await refreshContacts();
}
