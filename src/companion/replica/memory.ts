/** The memory part of the replica, which is the played Zoi's, and what each edit does to it. */
import type { MemoryRecord } from '../../core/brain/memory';
import * as items from '../../core/door/memory-edit';
import { patchedProfile } from '../../world/profile-patch';
import type { ArgsOf, OpName } from '../link/protocol/ops';
import type { PersonMemory } from '../link/protocol/snapshot';
import { replica } from './record';

/**
 * EDITS must hold an entry for each of these names, so a new memory op fails the type check until
 * it gets one or is excluded here.
 */
export type MemoryEdit = Exclude<
  Extract<OpName, `memory.${string}`>,
  'memory.forget' | 'memory.forgetAll' | 'memory.fold'
>;

export const known = (id: string): PersonMemory | undefined => replica.memory.people[id];

/**
 * A blank record for an unknown id is put into the replica before it is returned, so callers can
 * change the result in place and the change lands there.
 */
function person(id: string): PersonMemory {
  const found = known(id) ?? { nickname: '', opinion: null, notes: '', savedBy: '', mem: null };
  replica.memory.people[id] = found;
  return found;
}

export function openMemory(about: string): MemoryRecord {
  const kept = person(about);
  kept.mem ??= { summary: '', items: [], upto: {}, updated: 0 };
  return kept.mem;
}

/**
 * Letter case is ignored: "Likes tea" counts as kept when "likes TEA" is there.
 */
export const isKept = (memory: MemoryRecord, text: string): boolean =>
  memory.items.some(({ t }) => t.toLowerCase() === text.toLowerCase());

/** Each is made again over every snapshot until the game has answered it, and most do nothing to one that has it. */
const EDITS: { [Name in MemoryEdit]: (args: ArgsOf<Name>) => void } = {
  'memory.setNickname'({ about, value }) {
    person(about).nickname = value ?? '';
  },
  'memory.setNotes'({ about, value }) {
    person(about).notes = value ?? '';
  },
  'memory.setOpinion'({ about, text, by }) {
    const kept = person(about);
    // Empty text takes the opinion away. Otherwise the earlier `when` is carried over, because the
    // edit brings no time of its own.
    kept.opinion = text ? { t: text, by: by || 'ai', when: kept.opinion?.when } : null;
  },
  'memory.saveProfile'({ id, patch }) {
    const { profiles } = replica.memory;
    profiles[id] = patchedProfile(profiles[id] ?? {}, patch);
  },
  'memory.saveContact'({ id, by }) {
    // The set keeps a repeated edit from listing an id twice: saving b into [a, b] gives [a, b]
    // again.
    replica.memory.savedContacts = [...new Set([...replica.memory.savedContacts, id])];
    person(id).savedBy = by || 'player';
  },
  'memory.removeContact'({ id }) {
    // Only the list loses the id. What is remembered about the person stays.
    replica.memory.savedContacts = replica.memory.savedContacts.filter((saved) => saved !== id);
  },
  'memory.addItem'({ about, text, opts }) {
    const memory = openMemory(about);
    // The check makes the edit repeatable: a second run finds the text and adds nothing.
    if (!isKept(memory, text)) memory.items.push({ t: text, pinned: Boolean(opts?.pinned), day: opts?.day });
  },
  'memory.togglePin'({ about, value, pinned }) {
    const item = openMemory(about).items.find(({ t }) => t === value);
    // The edit carries the wanted state and does not flip the current one, since a flip made again
    // over the next snapshot would undo itself. Without that state, nothing changes.
    if (item && pinned !== undefined) item.pinned = pinned;
  },
  'memory.setItemTexts': ({ about, value, was }) => items.setItemTexts(openMemory(about), value, was),
  'memory.removeItem': ({ about, value }) => items.removeItem(openMemory(about), value),
  'memory.removeItemByText': ({ about, value }) => items.removeItemByText(openMemory(about), value),
  'memory.setSummary': ({ about, value }) => items.setSummary(openMemory(about), value),
};

/** Makes the edit in the replica. */
export const makeEdit = ({ op, args }: { op: OpName; args: object }): void =>
  (EDITS as { [op: string]: ((args: object) => void) | undefined })[op]?.(args);
