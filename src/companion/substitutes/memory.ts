/** The brain's memory module over the replica, which holds the memories of the played Zoi only. */
import type { MemoryBrain, MemoryRecord } from '../../core/brain/memory';
import { door } from '../../core/door';
import { patchedProfile } from '../../world/profile-patch';
import type { ArgsOf, OpName } from '../link/protocol/ops';
import type { PersonMemory } from '../link/protocol/snapshot';
import { ask, originNow, withContext } from '../outbox/ask';
import { rewrite } from '../outbox/card-edits';
import { tell, tellNow } from '../outbox/changes';
import { notDone } from '../outbox/not-done';
import { DID_NOT_GO } from '../outbox/words';
import { copyOf, playedId, replica } from '../replica/record';

type MemoryOp = Extract<OpName, `memory.${string}`>;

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

/** Made in the replica at once, and sent to the game. */
function edit<Name extends MemoryOp>(
  owner: string | null,
  op: Name,
  args: ArgsOf<Name>,
  change: () => void,
): void {
  const was = asOwner(owner) ? rewrite({ op, args }, change) : undefined;
  tell(op, args, owner, was);
}

const setText = (field: 'nickname' | 'notes', op: 'memory.setNickname' | 'memory.setNotes') =>
  function set(owner: string, about: string, value: string): void {
    const change = () => Object.assign(person(about), { [field]: value ?? '' });
    edit(owner, op, { about: String(about), value }, change);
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
    const when = known(about)?.opinion?.when;
    const opinion = text ? { t: text, by: by || 'ai', when } : null;
    const change = () => Object.assign(person(about), { opinion });
    edit(owner, 'memory.setOpinion', { about: String(about), text, by }, change);
    return true;
  },

  saveProfile(id, patch) {
    const { profiles } = replica.memory;
    const change = () => Object.assign(profiles, { [id]: patchedProfile(profiles[id] ?? {}, patch) });
    edit(null, 'memory.saveProfile', { id: String(id), patch }, change);
  },

  saveContact(owner, id, by) {
    edit(owner, 'memory.saveContact', { id: String(id), by }, () => {
      replica.memory.savedContacts = [...new Set([...replica.memory.savedContacts, String(id)])];
      person(id).savedBy = by || 'player';
    });
    return true;
  },

  removeContact(owner, id) {
    edit(owner, 'memory.removeContact', { id: String(id) }, () => {
      replica.memory.savedContacts = replica.memory.savedContacts.filter((saved) => saved !== String(id));
    });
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
  for (const name of ['removeItem', 'removeItemByText', 'setSummary'] as const) {
    door.memory[name] = (owner, about, value) =>
      edit(owner, `memory.${name}`, { about: String(about), value }, () =>
        inPlace[name](owner, about, value),
      );
  }
  door.memory.setItemTexts = (owner, about, value, was) =>
    edit(owner, 'memory.setItemTexts', { about: String(about), value, was }, () =>
      inPlace.setItemTexts(owner, about, value, was),
    );
  door.memory.togglePin = (owner, about, value) => {
    if (asOwner(owner)) inPlace.togglePin(owner, about, value);
    const item = asOwner(owner) ? known(about)?.mem?.items.find(({ t }) => t === value) : undefined;
    tell('memory.togglePin', { about: String(about), value, pinned: item && Boolean(item.pinned) }, owner);
  };
}
