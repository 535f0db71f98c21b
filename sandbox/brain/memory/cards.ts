/*
 * Keeps what is known and written about people: the profile cards, and each owner's nickname,
 * notes and saved number for somebody else. A profile is the Zoi's own record with the player's
 * card laid over it, and the backstory and manner are read from that merged result. Reads leave
 * the save alone; writes open the record they need and then call keep.
 */
import type { MemoryBrain, ProfileCard, ProfilePatch } from '../../../src/core/brain/memory';
import { patchedProfile } from '../../../src/world/profile-patch';
import { PLACES } from '../../world/places';
import { jobOf } from '../readout';
import { keep, kept, zoiOf } from '../surroundings';
import { lines } from '../words';
import { type Entry, entriesOf, entryOf, minds, openEntry } from './store';

/** A Zoi's card before the player has written on it. */
function givenCard(id: string): ProfileCard {
  const zoi = zoiOf(id);
  if (!zoi) return {};
  return { personality: zoi.personality, job: zoi.job && jobOf(zoi), likes: zoi.likes.join(', ') };
}

/** What is true of them whatever the player writes. */
function givenFacts(id: string): string {
  const zoi = zoiOf(id);
  if (!zoi) return '';
  const { traits, likes, dislikes, pastime } = zoi;
  return lines(
    `Traits: ${traits.join(', ')}`,
    `Likes: ${likes.join(', ')}`,
    `Dislikes: ${dislikes.join(', ')}`,
    `Free time: ${pastime[1]} at ${PLACES[pastime[0]].name}`,
  );
}

/**
 * Spread order decides: a field on the player's card replaces the given one, even when it is an
 * empty string.
 */
const profile = (id: string): ProfileCard => ({ ...givenCard(id), ...kept().hcMinds?.cards[id] });

function saveProfile(id: string, patch: ProfilePatch): void {
  // The patch goes onto the written card alone. Using the merged profile here would freeze the
  // given personality, job and likes into the save.
  minds().cards[id] = patchedProfile(minds().cards[id] ?? {}, patch);
  keep();
}

/**
 * Given facts are taken from the Zoi and not from the merged card, so rewriting likes on the card
 * does not remove the original ones here.
 */
function backstory(id: string): string {
  const { facts, sections = [], samples, secrets } = profile(id);
  return lines(
    givenFacts(id),
    facts,
    ...sections.map(({ t, v }) => v && `${t || 'Also'}: ${v}`),
    samples && `Lines you would send: ${samples}`,
    secrets && `Only you know, and do not give away lightly: ${secrets}`,
  );
}

/**
 * Fields that are not passed stay as they were, but one passed as undefined is overwritten;
 * dropNumber relies on that to clear savedBy and keep nickname and notes.
 */
function write(owner: string, about: string, fields: Entry): void {
  Object.assign(openEntry(owner, about), fields);
  keep();
}

const dropNumber = (owner: string, id: string): void => write(owner, id, { savedBy: undefined });

export const cards = {
  profile,
  saveProfile,
  backstory,
  manner: (id) => profile(id).personality ?? '',
  cardText: (id) => lines(profile(id).personality, backstory(id)),

  nickname: (owner, about) => entryOf(owner, about).nickname ?? '',
  setNickname: (owner, about, nickname) => write(owner, about, { nickname }),
  notes: (owner, about) => entryOf(owner, about).notes ?? '',
  setNotes: (owner, about, notes) => write(owner, about, { notes }),

  // An entry may exist for a nickname or notes alone, so having one does not make somebody a
  // contact.
  savedContacts: (owner) => Object.keys(entriesOf(owner)).filter((id) => entryOf(owner, id).savedBy),
  savedBy: (owner, id) => entryOf(owner, id).savedBy ?? '',
  saveContact(owner, id, by) {
    // The first to save the number stays on record; saving it again changes nothing and still
    // reports true.
    if (!entryOf(owner, id).savedBy) write(owner, id, { savedBy: by });
    return true;
  },
  removeContact: dropNumber,
  unsaveContact: dropNumber,
} satisfies Partial<MemoryBrain>;
