/*
 * Draws the contacts a chat can be opened with. The session's contacts become plain lines, and a
 * kept list turns these into rows. A tap hands the id to `openThread`, which decides whether the
 * chat may open.
 */
import { keptList } from '../../chrome/kept-rows';
import { fill } from '../../chrome/kit/page';
import { chevron, infoRow } from '../../chrome/kit/rows';
import { defineScreen } from '../../chrome/screens';
import { shownName } from '../../conversations/names';
import { $, el } from '../../core/basics/dom';
import { IN_GAME } from '../../core/host-env';
import { type Contact, session } from '../../core/session';
import { contactsUnreadWords } from '../../world/contacts';
import { avatar } from '../../world/portraits/avatar';
import { portraitSources } from '../../world/portraits/sources';
import { openThread } from './open-thread';

const NOBODY = IN_GAME
  ? "No one in your phone yet. Get someone's number first!"
  : 'Contacts appear here in game.';

/**
 * A job and a place give "Chef · Bakery", and one of them alone stands without the dot. With
 * neither, the relationship label is used; if that is missing too, the row has no second line.
 */
const secondLine = ({ job_name, current_site, relationship_label }: Contact): string | undefined =>
  [job_name, current_site].filter(Boolean).join(' · ') || relationship_label;

function contactLine(contact: Contact) {
  // Made a string once here, as the name, the portrait and the thread are all looked up by it.
  const id = String(contact.entity_id);
  return { id, name: shownName(null, id), sub: secondLine(contact), sources: portraitSources(id) };
}

function contactRow({ id, name, sub, sources }: ReturnType<typeof contactLine>): HTMLElement {
  const body = el('span', 'set-text');
  body.append(el('span', 'contact-name set-title one-line', name));
  if (sub) body.append(el('span', 'contact-sub set-sub one-line', sub));

  const row = el('button', 'set-row contact pr');
  row.append(avatar(id, sources, 'rb'), body, chevron());
  row.addEventListener('click', () => openThread(id));
  return row;
}

const drawContacts = keptList(contactRow);

function renderContacts(): void {
  const list = $('contact-list');
  // Words from `contactsUnreadWords` go before `NOBODY`, which is shown only when there are none.
  if (session.contacts.length === 0) fill(list, [infoRow(contactsUnreadWords() || NOBODY)]);
  else drawContacts(list, session.contacts.map(contactLine));
}

export function installNewChat(): void {
  defineScreen({ name: 'contacts', redraw: renderContacts });
}
