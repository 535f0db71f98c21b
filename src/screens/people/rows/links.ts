/*
 * Shows, under the value of a card's row, the people whom its text names, with buttons that open
 * their cards or change the link. drawLinks picks the rows that qualify and finds the names,
 * linkLines splits them by the profile's unlinked ids, and namesLine builds each line. No link is
 * stored here: a press goes to the setLinked callback that the caller handed in.
 */
import { box, classes } from '../../../chrome/kit/page';
import { route } from '../../../chrome/screens';
import { shownName } from '../../../conversations/names';
import { el, setHidden } from '../../../core/basics/dom';
import { fullName } from '../../../core/basics/text';
import { door } from '../../../core/door';
import { firstNameIn, knownOwnerName, session } from '../../../core/session';
import { unlinkedOf } from '../../../world/profile-patch';
import { openProfile } from '../../open-profile';
import { type Candidate, namedIn } from './named';
import { changedFor } from './scope';

/** The rows that describe a Zoi's life. */
const LINKED_KEYS = /^(?:facts|personality|secrets|samples)$|^(?:pre|sec)\./;

type SetLinked = (id: string, linked: boolean) => void;

export const nameOnCard = (id: string): string => shownName(door.threads.get(id), id);

/**
 * The order counts, because namedIn keeps it and cuts the result at six: the played Zoi comes last
 * and is dropped first. The card's own person is left out before the names are compared, so a
 * first name shared only with them still counts as unique.
 */
function candidates(): Candidate[] {
  const people = session.contacts.map((contact) => ({
    id: String(contact.entity_id),
    first: contact.first_name ?? '',
    full: fullName(contact),
  }));
  const name = knownOwnerName();
  if (session.ownerId && name) people.push({ id: session.ownerId, first: firstNameIn(name), full: name });
  return people.filter(({ id }) => id !== route.profileId);
}

/** The contacts, and the played Zoi, whom a text on the open card names. */
export const linkedNames = (text: string): string[] => (text ? namedIn(text, candidates()) : []);

/** For a control beside an open box: pressing it leaves the keyboard where it is. */
export function keepKeyboard<Control extends HTMLElement>(control: Control): Control {
  // Pressing the mouse down would move the focus out of the open box; the click still arrives.
  control.addEventListener('mousedown', (event) => event.preventDefault());
  return control;
}

function word(className: string, words: string, tap: () => void, spoken = words): HTMLElement {
  const control = keepKeyboard(el('button', className, words));
  control.setAttribute('aria-label', spoken);
  control.addEventListener('click', tap);
  return control;
}

function namesLine(ids: readonly string[], linked: boolean, setLinked: SetLinked): HTMLElement {
  const names = ids.map((id, place) => {
    const name = nameOnCard(id);
    const flip = () => setLinked(id, !linked);
    // On the linked line the name opens the card and the sign unlinks; on the other line both link
    // again. Of three names, places 0 and 1 get a comma.
    return box('span', 'pf-link-item', [
      word(classes('pf-link', !linked && 'off'), name, linked ? () => openProfile(id) : flip),
      word('pf-unlink', linked ? '×' : '+', flip, `${linked ? 'Unlink' : 'Link'} ${name}`),
      place < ids.length - 1 && el('span', 'pf-link-comma', ','),
    ]);
  });
  const head = el('span', 'pf-links-head', linked ? 'Linked:' : 'Not linked:');
  return box('div', classes('pf-links-line', !linked && 'gone'), [head, ...names]);
}

/** Draws the named Ruza, those of `unlinked` on a line of their own. The box is hidden while it names nobody. */
export function linkLines(
  namesBox: HTMLElement,
  named: readonly string[],
  unlinked: readonly string[],
  setLinked: SetLinked,
): void {
  const on = named.filter((id) => !unlinked.includes(id));
  const off = named.filter((id) => unlinked.includes(id));
  // The names are compared along with the ids, so a renamed contact is drawn again though the
  // links are the same.
  if (!changedFor(namesBox, on, off, named.map(nameOnCard))) return;
  setHidden(namesBox, named.length === 0);
  namesBox.textContent = '';
  if (on.length > 0) namesBox.append(namesLine(on, true, setLinked));
  if (off.length > 0) namesBox.append(namesLine(off, false, setLinked));
}

export function drawLinks(row: HTMLElement, text: string, setLinked: SetLinked): void {
  const value = row.querySelector('.pf-main > .pf-value');
  if (!value || !LINKED_KEYS.test(row.dataset.edit ?? '')) return;
  const namesBox = row.querySelector<HTMLElement>('.pf-links') ?? el('div', 'pf-links hidden');
  // The box is made once and then found again, since changedFor remembers by element what it
  // shows.
  if (!namesBox.parentNode) value.after(namesBox);
  const unlinked = route.profileId ? unlinkedOf(door.memory.profile(route.profileId)) : [];
  linkLines(namesBox, linkedNames(text), unlinked, setLinked);
}
