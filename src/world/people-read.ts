import { call } from '../core/command';
import type { HouseholdMember } from '../core/commands/people';
import type { Relationship } from '../core/commands/relationships';
import { door } from '../core/door';
import { PREVIEW } from '../core/host-env';
import { log } from '../core/log';
import { session } from '../core/session';
import { fullName, isRecord, isZoi } from '../core/text';
import { YOUNG_TAG } from './ages';
import { type Group, groupOf } from './groups';

const PEOPLE_MS = 60_000;

export interface Person {
  id: string;
  name: string;
  score: number;
  gone: boolean;
  /** What the household calls them, and whether they are too young for a phone. */
  label: string;
}

/** Each group sorted; one with nobody in it is absent. */
export type People = Partial<Record<Group, Person[]>>;

interface Read {
  owner: string;
  at: number;
  result: Promise<People>;
}

let peopleRead: Read | null = null;
/** Grows with every load, after which an answer names other people. */
let loads = 0;

/** The next ask goes to the game. */
export function forgetPeople(): void {
  peopleRead = null;
}

export function forgetPeopleOfSave(): void {
  loads++;
  forgetPeople();
}

const recordsOf = <T>(list: T[] | undefined): T[] => (Array.isArray(list) ? list.filter(isRecord) : []);

function sortIn(owner: string, members: HouseholdMember[], ties: Relationship[], gone: object): People {
  const housemates = new Map(members.map((member) => [String(member.entity_id), member]));
  const strangers = members.map((member): Relationship => ({ ...member, target_id: member.entity_id }));
  const seen = new Set([owner]);
  const people: People = {};
  for (const tie of [...ties, ...strangers]) {
    const id = String(tie.target_id);
    if (seen.has(id)) continue;
    seen.add(id);
    const { key, score } = groupOf(tie);
    const atHome = housemates.has(id) && (housemates.get(id)?.relationship_label || 'Lives with them');
    const label = [atHome, door.people.tooYoung(id) && YOUNG_TAG].filter(Boolean).join(' · ');
    people[key] ??= [];
    people[key]?.push({ id, name: fullName(tie), score, gone: id in gone, label });
    session.known[id] = { name: fullName(tie), group: key };
  }
  for (const group of Object.values(people))
    group.sort((a, b) => b.score - a.score || a.name.localeCompare(b.name));
  return people;
}

async function readPeople(owner: string): Promise<People> {
  const load = loads;
  const [household, listed, gone] = await Promise.all([
    call('household.get_members'),
    call('relationships.list', { owner_id: Number(owner) }),
    door.people.goneSet().catch(() => ({})),
  ]);
  if (load !== loads) return {};
  const members = recordsOf(household?.members).filter(({ entity_id }) => String(entity_id) !== owner);
  const ties = recordsOf(listed?.relationships);
  log.info('people', 'contacts read', { owner, household: members.length, relationships: ties.length });
  return sortIn(owner, members, ties, gone);
}

/** Everyone the played Zoi knows, number or not; null while there is nobody to ask. Never rejects. */
export async function loadPeople(force = false): Promise<People | null> {
  const owner = session.ownerId ?? '';
  if (PREVIEW || !isZoi(owner)) return null;
  if (!force && peopleRead?.owner === owner && Date.now() - peopleRead.at < PEOPLE_MS)
    return peopleRead.result;
  const read = { owner, at: Date.now(), result: readPeople(owner) };
  peopleRead = read;
  const people = await read.result;
  // An empty answer is never served again, so that somebody met a moment ago shows at the next draw.
  if (peopleRead === read && Object.keys(people).length === 0) forgetPeople();
  return people;
}
