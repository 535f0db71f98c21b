import { defineScreen } from '../../chrome/screens';
import { $, el, setHidden, setText } from '../../core/dom';
import { type Contact, session } from '../../core/session';
import { fullName } from '../../core/text';
import { contactsUnreadWords } from '../../game/town/contacts';
import { avatar } from '../../world/portraits/avatar';
import { portraitSources } from '../../world/portraits/sources';
import { openProfile } from '../open-profile';

const NOBODY = 'People show up here once your Zoi has their number.';

function personRow(contact: Contact): HTMLElement {
  const id = String(contact.entity_id);
  const words = el('span', 'row-text');
  words.append(el('span', 'row-title one-line', fullName(contact)));
  if (contact.relationship_label) words.append(el('span', 'row-sub one-line', contact.relationship_label));
  const row = el('button', 'set-row person-row');
  row.append(avatar(id, portraitSources(id)), words);
  row.addEventListener('click', () => openProfile(id));
  return row;
}

function renderPeople(): void {
  const byName = [...session.contacts].sort((a, b) => fullName(a).localeCompare(fullName(b)));
  $('people-list').textContent = '';
  $('people-list').append(...byName.map(personRow));
  setHidden($('people-body'), byName.length === 0);
  setHidden($('people-empty'), byName.length > 0);
  const unread = contactsUnreadWords();
  setHidden($('people-empty-title'), unread !== '');
  setText($('people-empty-text'), unread || NOBODY);
}

export function installPeopleScreen(): void {
  defineScreen({ name: 'people', needs: ['profile', 'ai'], redraw: renderPeople });
}
