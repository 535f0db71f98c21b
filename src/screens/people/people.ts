/*
 * Lists the phone's contacts by name, each row opening that person's profile. A draw works from
 * `session.contacts` alone and shows either the list or the empty state, never both.
 */
import { fill } from '../../chrome/kit/page';
import { row } from '../../chrome/kit/rows';
import { defineScreen } from '../../chrome/screens';
import { $, setHidden, setText } from '../../core/dom';
import { type Contact, session } from '../../core/session';
import { fullName } from '../../core/text';
import { contactsUnreadWords } from '../../world/contacts';
import { avatar } from '../../world/portraits/avatar';
import { portraitSources } from '../../world/portraits/sources';
import { openProfile } from '../open-profile';

const NOBODY = 'People show up here once your Zoi has their number.';

function personRow(contact: Contact): HTMLElement {
  const id = String(contact.entity_id);
  return row({
    lead: avatar(id, portraitSources(id)),
    title: fullName(contact),
    sub: contact.relationship_label,
    oneLine: true,
    className: 'person-row',
    onTap: () => openProfile(id),
  });
}

function renderPeople(): void {
  // Copied first, because `sort` reorders in place and the session's own list is shared.
  const byName = [...session.contacts].sort((a, b) => fullName(a).localeCompare(fullName(b)));
  fill($('people-list'), byName.map(personRow));
  setHidden($('people-body'), byName.length === 0);
  setHidden($('people-empty'), byName.length > 0);
  const unread = contactsUnreadWords();
  // When there are words for why the contacts are unread, they replace the usual text and the
  // title goes, since an unread phone is not known to be empty.
  setHidden($('people-empty-title'), unread !== '');
  setText($('people-empty-text'), unread || NOBODY);
}

export function installPeopleScreen(): void {
  defineScreen({ name: 'people', needs: ['profile', 'ai'], redraw: renderPeople });
}
