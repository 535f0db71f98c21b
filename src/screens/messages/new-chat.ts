import { icon } from '../../chatkit/thread/icon';
import { defineScreen } from '../../chrome/screens';
import { shownName } from '../../conversations/names';
import { $, el } from '../../core/dom';
import { IN_GAME } from '../../core/host-env';
import { type Contact, session } from '../../core/session';
import { contactsUnreadWords } from '../../game/town/contacts';
import { avatar } from '../../world/portraits/avatar';
import { portraitSources } from '../../world/portraits/sources';
import { openThread } from './open-thread';

const NOBODY = IN_GAME
  ? "No one in your phone yet. Get someone's number first!"
  : 'Contacts appear here in game.';

const secondLine = ({ job_name, current_site, relationship_label }: Contact): string | undefined =>
  [job_name, current_site].filter(Boolean).join(' · ') || relationship_label;

function contactRow(contact: Contact): HTMLElement {
  const id = String(contact.entity_id);
  const body = el('span', 'row-text');
  body.append(el('span', 'contact-name one-line', shownName(null, id)));
  const sub = secondLine(contact);
  if (sub) body.append(el('span', 'contact-sub one-line', sub));

  const row = el('button', 'contact pr');
  row.append(avatar(id, portraitSources(id), 'rb'), body, icon('chevron-right', 'row-chevron'));
  row.addEventListener('click', () => openThread(id));
  return row;
}

function renderContacts(): void {
  const list = $('contact-list');
  list.textContent = '';
  if (session.contacts.length === 0) list.append(el('div', 'pf-row', contactsUnreadWords() || NOBODY));
  else list.append(...session.contacts.map(contactRow));
}

export function installNewChat(): void {
  defineScreen({ name: 'contacts', redraw: renderContacts });
}
