import { render, route } from '../../chrome/screens';
import { fresh, within } from '../../core/async';
import { msSince } from '../../core/basics/numbers';
import { brief } from '../../core/basics/text';
import { callOn } from '../../core/command';
import type { Ask } from '../../core/commands';
import { door } from '../../core/door';
import { gameLoadSeq, IN_GAME } from '../../core/host-env';
import { log } from '../../core/log';
import { services } from '../../core/services';
import {
  type Contact,
  contactById,
  knownOwnerName,
  learnName,
  PREVIEW_OWNER,
  session,
  UNNAMED,
} from '../../core/session';
import { reloadCard } from '../../screens/open-profile';
import { openRowsIn } from '../../screens/people/rows/edit';
import { phoneNumbers, SAMPLE, signatureOf, withCleanLabel } from './contact-list';
import { proRelabel, proTiesRead } from './ties';
import { goneSet, tooYoung, world } from './world';

const LOST_MS = 600_000;
/** Look-ups closer together may share one answer. */
const NEXT_ANSWER_MS = 5000;
const NAME_WAIT_MS = 3000;
const NAME_RETRY_MS = 4000;

/** Numbers the game has no name for, and since when: an old phone is full of them, and each ask is refused. */
const lostIds = new Map<string, number>();
/** Numbers whose latest look-up gave no name, and since when. */
const missedSince = new Map<string, number>();
/** The list is read every few seconds, so it is logged and drawn only when it changed. */
const last = { numbersLogged: '', listLogged: '', drawn: '', drawnLoad: -1 };

/** Whether the stored list is the game's word on this Zoi in this save. */
let listIsRead = (): boolean => false;

export const contactsRead = (): boolean => !IN_GAME || listIsRead();

/** Both the name and the contacts of whoever is played have been read in this save. */
export const ownerKnown = (): boolean => contactsRead() && knownOwnerName() !== '';

export function forgetLostNumbers(): void {
  lostIds.clear();
  missedSince.clear();
}

const askCard = (ask: Ask, id: string) => ask('entity.get_character_info', { entity_id: Number(id) });

function phoneContactIds(answer: unknown): string[] | null {
  const numbers = phoneNumbers(answer);
  if (!numbers) return null;
  const ids = [...numbers.keys()];
  const signature = [...ids].sort().join();
  if (signature !== last.numbersLogged) log.debug('contacts', 'phone contacts', Object.fromEntries(numbers));
  last.numbersLogged = signature;
  return ids;
}

function worthAsking(id: string): boolean {
  if (msSince(lostIds.get(id) ?? -Infinity) < LOST_MS) return false;
  if (!world.aliveIds || world.aliveIds[id]) return true;
  lostIds.set(id, Date.now());
  return false;
}

/**
 * One look-up without a name proves nothing, for the game gives "not found" and no answer alike: the contact
 * stays as it was. After the second in a row the number counts as lost.
 */
function contactAfterMiss(id: string): Contact | null {
  const since = missedSince.get(id);
  if (since === undefined) missedSince.set(id, Date.now());
  else if (msSince(since) >= NEXT_ANSWER_MS) {
    missedSince.delete(id);
    lostIds.set(id, Date.now());
    return null;
  }
  return listIsRead() ? contactById(id) : null;
}

/** The contact behind each number: from the game's contact list, else looked up one by one. */
async function contactsOf(
  inPhone: string[],
  saved: string[],
  listed: Contact[],
  ask: Ask,
  current: () => boolean,
) {
  const inApp = saved.filter((id) => !inPhone.includes(id));
  const ids = [...inPhone, ...inApp];
  const byId = new Map(listed.map((contact) => [String(contact?.entity_id), contact]));
  const unlisted = ids.filter((id) => !byId.has(id) && worthAsking(id));
  const cards = await Promise.all(unlisted.map((id) => askCard(ask, id)));
  if (!current()) return null;
  unlisted.forEach((id, i) => {
    const named = cards[i]?.first_name ? cards[i] : null;
    if (named) missedSince.delete(id);
    const { first_name, last_name = '' } = named ?? contactAfterMiss(id) ?? {};
    if (first_name) byId.set(id, { entity_id: Number(id), first_name, last_name });
  });
  const data = { ids, looked_up: unlisted, saved_in_nimbla: inApp };
  const signature = JSON.stringify(data);
  if (signature !== last.listLogged) {
    log.info('contacts', `phone contacts: ${ids.length} of ${listed.length} known Ruza`, data);
  }
  last.listLogged = signature;
  return ids.flatMap((id) => {
    const contact = byId.get(id);
    if (!contact) return [];
    return inApp.includes(id) ? { ...contact, nimbla: true } : contact;
  });
}

function hasPhone(contact: Contact, owner: string | null): boolean {
  const id = String(contact.entity_id);
  if (!tooYoung(id)) return true;
  if (contact.nimbla && owner) services.HalcyraMemory?.unsaveContact?.(owner, id);
  return false;
}

function finishContacts(list: Contact[], quiet: boolean): void {
  const owner = session.ownerId;
  const kept = list
    .filter(
      (contact) => contact?.first_name && String(contact.entity_id) !== owner && hasPhone(contact, owner),
    )
    .map(withCleanLabel);
  session.contacts = kept.length || IN_GAME ? kept : [...SAMPLE];
  proTiesRead();
  proRelabel();
  const signature = signatureOf(session.contacts) + contactsRead();
  // Until the first read after a load, a card shows the name that its id had in the earlier save.
  const otherSave = last.drawnLoad !== gameLoadSeq() && contactsRead();
  const changed = signature !== last.drawn || otherSave;
  last.drawn = signature;
  if (otherSave) last.drawnLoad = gameLoadSeq();
  if (changed || !quiet) render();
  // Somebody who was not in the phone a moment ago may be now.
  const zoiCardShows = route.screen === 'profile' && route.profileId !== 'player';
  if (changed && zoiCardShows && (otherSave || openRowsIn(document).length === 0)) reloadCard();
}

/**
 * Reads the played Zoi's name and contacts: the people whose number that Zoi has, not everyone they know.
 * A `quiet` read draws only when the list changed. Nothing is read for an owner of the save before.
 */
export async function refreshContacts(quiet = false, background = false): Promise<void> {
  if (session.ownerId && session.ownerDoubted) return;
  const current = fresh(() => [session.ownerId, session.zoiSwitches, gameLoadSeq()]);
  const owner = session.ownerId === PREVIEW_OWNER ? null : session.ownerId;
  const ask = callOn(background);
  const [card, messaging, all] = await Promise.all([
    owner ? askCard(ask, owner) : null,
    owner ? ask('entity.reflect', { entity_id: Number(owner), component: 'MobileMessage' }) : null,
    ask('contacts.get_all'),
    goneSet(background),
  ]);
  if (!current()) return;

  if (owner) session.ownerName = learnName(owner, card) || session.ownerName;
  // Entries without a name are dropped at the end.
  const listed = (Array.isArray(all?.contacts) ? all.contacts : []) as Contact[];
  if (IN_GAME && !listed.length) log.warn('contacts', 'contacts.get_all gave no contacts', brief(all, 600));

  const numbers = phoneContactIds(messaging);
  if (owner && numbers) {
    const saved = door.memory.savedContacts(owner).map(String);
    const contacts = await contactsOf(numbers, saved, listed, ask, current);
    if (!contacts) return;
    listIsRead = current;
    return finishContacts(contacts, quiet);
  }
  // A read that the game did not answer says nothing about who is in the phone.
  if (!Array.isArray(all?.contacts)) return finishContacts(listIsRead() ? session.contacts : [], quiet);
  listIsRead = current;
  if (owner && IN_GAME) {
    const words = 'could not read the phone contact list; showing everyone the Zoi knows';
    log.warn('contacts', words, brief(messaging, 300));
  }
  finishContacts(listed, quiet);
}

/** Names an owner whose own card did not answer, from the world read. Holds a swap up for 3 s at most. */
export async function resolveOwnerName(id: string): Promise<void> {
  const unnamed = () => session.ownerId === id && session.ownerName === UNNAMED;
  const stillUnnamedAfterCache = () => {
    if (unnamed()) session.ownerName = session.nameCache[id] ?? UNNAMED;
    return unnamed();
  };
  if (!stillUnnamedAfterCache()) return;
  const fromWorld = goneSet().then(() => {
    if (stillUnnamedAfterCache()) setTimeout(() => unnamed() && refreshContacts(), NAME_RETRY_MS);
  });
  await within(NAME_WAIT_MS, fromWorld, undefined);
}
