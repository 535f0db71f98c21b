/** The brain's memory module over the replica, which holds the memories of the played Zoi only. */
import type { MemoryBrain, MemoryRecord } from '../../core/brain/memory';
import { door } from '../../core/door';
import { patchedProfile } from '../../world/profile-patch';
import type { PersonMemory } from '../link/protocol/snapshot';
import { ask, originNow, withContext } from '../outbox/ask';
import { tell, tellNow } from '../outbox/changes';
import { notDone } from '../outbox/not-done';
import { rewrite } from '../outbox/old-edits';
import { DID_NOT_GO } from '../outbox/words';
import { copyOf, playedId, replica } from '../replica/record';

/** An edit that was open during a swap is made as the Zoi before: it travels, but is not in this replica. */
const asOwner = (owner: string | null | undefined): boolean => owner == null || String(owner) === playedId();

const known = (id: string): PersonMemory | undefined => replica.memory.people[id];

function person(id: string): PersonMemory {
  const found = known(id) ?? { nickname: '', opinion: null, notes: '', savedBy: '', mem: null };
  replica.memory.people[id] = found;
  return found;
}

function openMemory(about: string): MemoryRecord {
  const kept = person(about);
  kept.mem ??= { summary: '', items: [], upto: {}, updated: 0 };
  return kept.mem;
}

const setText = (field: 'nickname' | 'notes', op: 'memory.setNickname' | 'memory.setNotes') =>
  function set(owner: string, about: string, value: string): void {
    const args = { about: String(about), value };
    if (asOwner(owner)) rewrite({ op, args }, () => Object.assign(person(about), { [field]: value ?? '' }));
    tell(op, args, owner);
  };

function forgotten(about: string): void {
  const kept = known(about);
  if (!kept) return;
  kept.opinion = null;
  if (kept.mem) Object.assign(kept.mem, { summary: '', items: [], updated: Date.now() });
}

async function forget(owner: string, about: string): Promise<{ ok: boolean }> {
  const origin = originNow(owner);
  if (!origin && !asOwner(owner)) {
    notDone(DID_NOT_GO);
    return { ok: false };
  }
  const madeAs = owner ?? playedId();
  const args = withContext({ about: String(about) }, origin);
  return tellNow('memory.forget', args, () => asOwner(madeAs) && forgotten(about));
}

export const memory: MemoryBrain = {
  get LENGTHS() {
    return replica.memory.lengths;
  },
  nickname: (_owner, about) => known(about)?.nickname ?? '',
  notes: (_owner, about) => known(about)?.notes ?? '',
  opinion: (_owner, about) => copyOf(known(about)?.opinion) ?? null,
  savedBy: (_owner, id) => known(id)?.savedBy ?? '',
  profile: (id) => replica.memory.profiles[id] ?? {},
  savedContacts: () => [...replica.memory.savedContacts],
  cost: (key) => replica.memory.cost[key] ?? null,
  mem: (_owner, about, create) => (create ? openMemory(about) : (known(about)?.mem ?? null)),
  memList: () =>
    Object.entries(replica.memory.people).flatMap(([about, { mem: m, opinion, notes }]) =>
      m && (m.summary || m.items.length > 0 || opinion?.t || notes) ? { about, m } : [],
    ),

  setNickname: setText('nickname', 'memory.setNickname'),
  setNotes: setText('notes', 'memory.setNotes'),

  setOpinion(owner, about, text, by) {
    const [op, args] = ['memory.setOpinion', { about: String(about), text, by }] as const;
    const when = known(about)?.opinion?.when;
    const opinion = text ? { t: text, by: by || 'ai', when } : null;
    if (asOwner(owner)) rewrite({ op, args }, () => Object.assign(person(about), { opinion }));
    tell(op, args, owner);
    return true;
  },

  saveProfile(id, patch) {
    const [op, args] = ['memory.saveProfile', { id: String(id), patch }] as const;
    const { profiles } = replica.memory;
    rewrite({ op, args }, () => Object.assign(profiles, { [id]: patchedProfile(profiles[id] ?? {}, patch) }));
    tell(op, args);
  },

  saveContact(owner, id, by) {
    if (asOwner(owner)) {
      replica.memory.savedContacts = [...new Set([...replica.memory.savedContacts, String(id)])];
      person(id).savedBy = by || 'player';
    }
    tell('memory.saveContact', { id: String(id), by }, owner);
    return true;
  },

  removeContact(owner, id) {
    const { savedContacts } = replica.memory;
    if (asOwner(owner)) replica.memory.savedContacts = savedContacts.filter((saved) => saved !== String(id));
    tell('memory.removeContact', { id: String(id) }, owner);
  },

  addItem(owner, about, text, opts) {
    if (asOwner(owner)) {
      const { items } = openMemory(about);
      if (items.some(({ t }) => t.toLowerCase() === text.toLowerCase())) return;
      items.push({ t: text, pinned: Boolean(opts?.pinned), day: opts?.day });
    }
    tell('memory.addItem', { about: String(about), text, opts }, owner);
  },

  forget,
  forgetAll: () => tellNow('memory.forgetAll', {}),
  maybeFoldConv: (_conv, key, _names, _cfg, force) => ask('memory.fold', { key, force: Boolean(force) }),
  /** The game saves. */
  save() {},
};

/** The door's own edits change a record in place. On the phone each of them also has to travel. */
export function sendItemEdits(): void {
  const inPlace = { ...door.memory };
  for (const edit of ['removeItem', 'removeItemByText', 'setSummary'] as const) {
    door.memory[edit] = (owner, about, value) => {
      if (asOwner(owner)) inPlace[edit](owner, about, value);
      tell(`memory.${edit}`, { about: String(about), value }, owner);
    };
  }
  door.memory.setItemTexts = (owner, about, value, was) => {
    if (asOwner(owner)) inPlace.setItemTexts(owner, about, value, was);
    tell('memory.setItemTexts', { about: String(about), value, was }, owner);
  };
  door.memory.togglePin = (owner, about, value) => {
    if (asOwner(owner)) inPlace.togglePin(owner, about, value);
    const item = asOwner(owner) ? known(about)?.mem?.items.find(({ t }) => t === value) : undefined;
    tell('memory.togglePin', { about: String(about), value, pinned: item && Boolean(item.pinned) }, owner);
  };
}
