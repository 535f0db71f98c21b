import { tag } from '../../../chrome/kit/marks';
import { row } from '../../../chrome/kit/rows';
import { blockStatus } from '../../../conversations/blocks';
import { shownName } from '../../../conversations/names';
import { door } from '../../../core/door';
import { contactById, session } from '../../../core/session';
import { avatar } from '../../../world/portraits/avatar';
import { portraitSources } from '../../../world/portraits/sources';
import type { Group } from '../../../world/tie-groups';
import { openProfile } from '../../open-profile';
import type { Person } from '../people-read';

const PORTRAITS_AT_ONCE = 24;
const TURN_MS = 150;

/** Everything that a row shows. */
export interface PersonInfo {
  id: string;
  name: string;
  pill: string;
  sources: string[];
  /** The pill is in its warning colour. */
  warm?: boolean;
  warn?: string;
  /** The played Zoi's own card. */
  big?: boolean;
}

export const personInfo = ({ id, label, gone }: Person, group: Group): PersonInfo => ({
  id,
  name: shownName(null, id),
  pill: label || contactById(id)?.relationship_label || '',
  sources: portraitSources(id),
  warm: group === 'bad',
  warn: blockStatus(door.threads.get(id), session.ownerId) || (gone ? 'Passed away' : ''),
});

export const ownInfo = (id: string, name: string): PersonInfo => ({
  id,
  name,
  pill: 'My card',
  sources: portraitSources(id),
  big: true,
});

/** By id. The list is drawn again at every key of a search, and a row that was made once is only moved. */
const made = new Map<string, { shows: string; element: HTMLElement }>();

/** A long group loads its portraits a few screenfuls at a time, so that the list is there at once. */
const inItsTurn = (place: number) => (load: () => void) => {
  const turn = Math.floor(place / PORTRAITS_AT_ONCE);
  if (turn === 0) load();
  else setTimeout(load, turn * TURN_MS);
};

export function personRow(info: PersonInfo, place = 0): HTMLElement {
  const { id, name, pill, sources, warm, warn, big } = info;
  const shows = [name, pill, warm, warn, big, ...sources].join('|');
  const kept = made.get(id);
  if (kept?.shows === shows) return kept.element;
  const mark = pill && tag(pill, warm ? 'warm' : undefined);
  const element = row({
    title: name,
    sub: warn,
    warn: true,
    oneLine: true,
    className: 'person-row',
    lead: avatar(id, sources, 'rb', inItsTurn(place)),
    ...(big ? { under: mark } : { trail: [mark] }),
    chevron: true,
    onTap: () => openProfile(id),
  });
  made.set(id, { shows, element });
  return element;
}
