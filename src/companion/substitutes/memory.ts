/** The brain's memory module over the replica, which holds the memories of the played Zoi only. */
import type { MemoryBrain } from '../../core/brain/memory';
import { door } from '../../core/door';
import type { ArgsOf } from '../link/protocol/ops';
import { ask, originNow, withContext } from '../outbox/ask';
import { rewrite } from '../outbox/card-edits';
import { tell, tellNow } from '../outbox/changes';
import { notDone } from '../outbox/not-done';
import { DID_NOT_GO } from '../outbox/words';
import { isKept, known, type MemoryEdit, openMemory } from '../replica/memory';
import { copyOf, playedId, replica } from '../replica/record';

/** An edit that was open during a swap is made as the Zoi before: it travels, but is not in this replica. */
const asOwner = (owner: string | null | undefined): boolean => owner == null || String(owner) === playedId();

/** Made in the replica at once, and sent to the game. */
function edit<Name extends MemoryEdit>(owner: string | null, op: Name, args: ArgsOf<Name>): void {
  // For another owner `was` stays undefined and the replica is left alone, but the edit is still
  // told with that owner.
  const was = asOwner(owner) ? rewrite({ op, args }) : undefined;
  tell(op, args, owner, was);
}

type TextEdit = 'setNickname' | 'setNotes' | 'removeItem' | 'removeItemByText' | 'setSummary';

/**
 * Builds a method for one text operation. The name becomes the end of the operation's name, so
 * 'setNotes' sends 'memory.setNotes'.
 */
const takesText =
  (name: TextEdit) =>
  (owner: string, about: string, value: string): void =>
    edit(owner, `memory.${name}`, { about: String(about), value });

/**
 * Empties the record in place, so whoever holds it sees the change. Nickname and notes are not
 * touched, and an unknown person is left uncreated.
 */
function forgotten(about: string): void {
  const kept = known(about);
  if (!kept) return;
  kept.opinion = null;
  if (kept.mem) Object.assign(kept.mem, { summary: '', items: [], updated: Date.now() });
}

/**
 * Unlike the other edits, this one answers whether it went. An owner who is not played and for
 * whom no origin is found gets a notice and `ok: false`, with nothing sent.
 */
async function forget(owner: string, about: string): Promise<{ ok: boolean }> {
  const origin = originNow(owner);
  if (!origin && !asOwner(owner)) {
    notDone(DID_NOT_GO);
    return { ok: false };
  }
  // A missing owner is fixed to the Zoi played now, because asOwner takes null for whoever is
  // played. If '1' asks and '2' is played when the callback runs, asOwner('1') is false and the
  // record of '2' stays whole.
  const madeAs = owner ?? playedId();
  const args = withContext({ about: String(about) }, origin);
  return tellNow('memory.forget', args, () => asOwner(madeAs) && forgotten(about));
}

export const memory: MemoryBrain = {
  get LENGTHS() {
    return replica.memory.lengths;
  },
  // The owner is ignored in these reads, since the replica has the played Zoi's memories and no
  // others.
  nickname: (_owner, about) => known(about)?.nickname ?? '',
  notes: (_owner, about) => known(about)?.notes ?? '',
  opinion: (_owner, about) => copyOf(known(about)?.opinion) ?? null,
  savedBy: (_owner, id) => known(id)?.savedBy ?? '',
  profile: (id) => replica.memory.profiles[id] ?? {},
  savedContacts: () => [...replica.memory.savedContacts],
  cost: (key) => replica.memory.cost[key] ?? null,
  // With `create` a missing record is opened, so a caller that only looks should leave it out and
  // be ready for null.
  mem: (_owner, about, create) => (create ? openMemory(about) : (known(about)?.mem ?? null)),
  // A person is listed when there is a `mem` and also something to show: a summary, an item, an
  // opinion's text or notes. An opened but empty record is therefore left out.
  memList: () =>
    Object.entries(replica.memory.people).flatMap(([about, { mem: m, opinion, notes }]) =>
      m && (m.summary || m.items.length > 0 || opinion?.t || notes) ? { about, m } : [],
    ),

  setNickname: takesText('setNickname'),
  setNotes: takesText('setNotes'),

  // The true says that the edit was taken here, not that the game has answered.
  setOpinion(owner, about, text, by) {
    edit(owner, 'memory.setOpinion', { about: String(about), text, by });
    return true;
  },

  // The null owner makes it an edit of the Zoi played now.
  saveProfile: (id, patch) => edit(null, 'memory.saveProfile', { id: String(id), patch }),

  saveContact(owner, id, by) {
    edit(owner, 'memory.saveContact', { id: String(id), by });
    return true;
  },

  removeContact: (owner, id) => edit(owner, 'memory.removeContact', { id: String(id) }),

  addItem(owner, about, text, opts) {
    // For the played Zoi, a text that is already kept is not sent again. For another owner the
    // check is skipped first, so openMemory makes no record in the wrong Zoi's replica.
    if (!asOwner(owner) || !isKept(openMemory(about), text))
      edit(owner, 'memory.addItem', { about: String(about), text, opts });
  },

  forget,
  forgetAll: () => tellNow('memory.forgetAll', {}),
  maybeFoldConv: (_conv, key, _names, _cfg, force) => ask('memory.fold', { key, force: Boolean(force) }),
  /** The game saves. */
  save() {},
};

/** The door's own edits change a record in place. On the phone each of them also has to travel. */
export function sendItemEdits(): void {
  // Replaces the door's methods of the same names, so callers go on using the door and their edits
  // pass through `edit`.
  for (const name of ['removeItem', 'removeItemByText', 'setSummary'] as const)
    door.memory[name] = takesText(name);
  door.memory.setItemTexts = (owner, about, value, was) =>
    edit(owner, 'memory.setItemTexts', { about: String(about), value, was });
  door.memory.togglePin = (owner, about, value) => {
    // The wanted state is worked out before the edit can change the item: an unpinned one sends
    // `pinned: true`. When the item is not found here, `pinned` is undefined.
    const item = asOwner(owner) ? known(about)?.mem?.items.find(({ t }) => t === value) : undefined;
    edit(owner, 'memory.togglePin', { about: String(about), value, pinned: item && !item.pinned });
  };
}
