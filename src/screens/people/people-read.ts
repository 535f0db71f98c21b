import { nameIn } from '../../conversations/names';
import { samePlayed } from '../../core/async';
import { msSince } from '../../core/basics/numbers';
import { fullName, isZoi } from '../../core/basics/text';
import { call } from '../../core/command';
import { door } from '../../core/door';
import { PREVIEW } from '../../core/host-env';
import { log } from '../../core/log';
import { session } from '../../core/session';
import { YOUNG_TAG } from '../../world/ages';
import { type Group, groupOf } from '../../world/tie-groups';

/** For this long, counted from its start, a read is served again. */
const PEOPLE_MS = 60_000;

export interface Person {
  id: string;
  score: number;
  gone: boolean;
  label: string;
}

/** Each list is sorted; a group with nobody in it is absent. */
export type People = Partial<Record<Group, Person[]>>;

interface Answer {
  people: People;
  /** It names somebody, and both of the game's lists came. */
  whole: boolean;
}

const NOTHING: Answer = { people: {}, whole: false };

let peopleRead: { owner: string; at: number; answer: Promise<Answer> } | null = null;

export function dropPeopleRead(): void {
  peopleRead = null;
}

const inOrder = (a: Person, b: Person): number =>
  b.score - a.score || nameIn(null, a.id).localeCompare(nameIn(null, b.id));

const lastGroup = (id: string): Group => session.known[id]?.group ?? 'known';

async function readPeople(owner: string): Promise<Answer> {
  const current = samePlayed();
  const [household, listed, gone] = await Promise.all([
    call('household.get_members'),
    call('relationships.list', { owner_id: Number(owner) }),
    door.people.goneSet().catch(() => ({})),
  ]);
  // The names of another save, or another Zoi's groups, must not get among those that are known.
  if (!current()) return NOTHING;
  const members = (household?.members ?? []).filter(({ entity_id }) => String(entity_id) !== owner);
  const ties = listed?.relationships ?? [];
  const bothCame = Boolean(household?.members && listed?.relationships);
  const found = [
    ...ties.map((tie) => ({ id: String(tie.target_id), name: fullName(tie), ...groupOf(tie) })),
    ...members.map((one) => ({
      id: String(one.entity_id),
      name: fullName(one),
      key: listed?.relationships ? 'known' : lastGroup(String(one.entity_id)),
      score: 0,
    })),
  ];
  const people: People = {};
  const seen = new Set([owner]);
  function add(id: string, key: Group, score: number): void {
    seen.add(id);
    const member = members.find(({ entity_id }) => String(entity_id) === id);
    const labels = [
      member && (member.relationship_label || 'Lives with them'),
      door.people.tooYoung(id) && YOUNG_TAG,
    ];
    people[key] ??= [];
    people[key].push({ id, score, gone: id in gone, label: labels.filter(Boolean).join(' · ') });
  }
  for (const { id, name, key, score } of found) {
    if (seen.has(id)) continue;
    session.known[id] = { name, group: key };
    add(id, key, score);
  }
  // Whoever is in the phone stays in Contacts when the game does not say who they are.
  for (const { entity_id } of bothCame ? [] : session.contacts)
    if (!seen.has(String(entity_id))) add(String(entity_id), lastGroup(String(entity_id)), 0);
  for (const group of Object.values(people)) group.sort(inOrder);
  log.info('people', 'contacts read', { owner, household: members.length, relationships: ties.length });
  return { people, whole: bothCame && Object.keys(people).length > 0 };
}

/** Who the played Zoi knows, by group; null without a game or a played Zoi. Never rejects. */
export async function loadPeople(force = false): Promise<People | null> {
  const owner = session.ownerId;
  if (PREVIEW || !owner || !isZoi(owner)) return null;
  if (force || peopleRead?.owner !== owner || msSince(peopleRead.at) >= PEOPLE_MS) {
    peopleRead = { owner, at: Date.now(), answer: readPeople(owner).catch(() => NOTHING) };
  }
  const read = peopleRead;
  const { people, whole } = await read.answer;
  // An empty answer is never served again, so that somebody met a moment ago shows on the next draw.
  if (!whole && peopleRead === read) dropPeopleRead();
  return people;
}
