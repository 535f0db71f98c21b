import type { Backup, Backups } from '../../../src/core/brain/mod/backups';
import type { ModState } from '../../game/levers';
import { gameLevers } from '../../host/game-page';
import { SAVES, type SaveName } from '../../world/saves';
import { fromShelf, shelve } from '../shelf';
import { globals, keep, kept, town } from '../surroundings';

declare module '../../../src/core/host-env' {
  interface SaveState {
    /** Set by the first backup. A save that has backups and lacks this has lost the mod's data. */
    hcBackedUp?: boolean;
  }
}

interface Entry {
  save: SaveName;
  slot: 'manual' | 'before' | 'live' | 'ahead';
  at: number;
  /** Game time. */
  minute?: number;
  bytes: number;
}

/** Newest first; one for each save and slot. */
const index = (): Entry[] => fromShelf('index') ?? [];

const fileOf = ({ save, slot }: Entry): string => `${save}_${slot}`;
const isCurrent = ({ save }: Entry): boolean => save === town().save;
/** Made later in this playthrough than the loaded copy of the save: its chats have not happened yet. */
const isAhead = ({ minute = 0 }: Entry): boolean => minute > town().minute;
const hasChats = (): boolean =>
  Object.values({ ...kept().convos, ...kept().hcTalk }).some((chat) => chat?.msgs?.length > 0);

function asBackup(entry: Entry): Backup {
  const { save, minute: _, ...rest } = entry;
  return { ...rest, current: isCurrent(entry), label: SAVES[save].title };
}

function store(entry: Entry, state: unknown): void {
  shelve(fileOf(entry), state);
  shelve('index', [entry, ...index().filter((other) => fileOf(other) !== fileOf(entry))]);
}

/** Those of the loaded save, the one from the latest game time first. */
const ownBackups = (): Entry[] =>
  index()
    .filter((entry) => isCurrent(entry) && entry.slot !== 'before')
    .sort((one, other) => (other.minute ?? 0) - (one.minute ?? 0));

/** Otherwise an older copy of the save would back itself up over the only backup of the newer chats. */
function keepWhatIsAhead(): void {
  const furthest = ownBackups().find(({ slot }) => slot !== 'manual');
  if (furthest?.slot === 'live' && isAhead(furthest))
    store({ ...furthest, slot: 'ahead' }, fromShelf(fileOf(furthest)));
}

/** Gives its size. */
function backUp(slot: Entry['slot']): number {
  const { save, minute } = town();
  kept().hcBackedUp = true;
  keep();
  const bytes = JSON.stringify(kept()).length;
  if (slot === 'live') keepWhatIsAhead();
  store({ save, slot, at: Date.now(), minute, bytes }, kept());
  return bytes;
}

/** The backup that is nearest to the loaded copy in game time. */
function lostData(): Entry | undefined {
  if (kept().hcBackedUp) return undefined;
  const awayBy = ({ minute = 0 }: Entry) => Math.abs(minute - town().minute);
  return ownBackups().sort((one, other) => awayBy(one) - awayBy(other))[0];
}

/** An emptied save never takes the place of the copy that would mend it. */
export function backUpLatest(): void {
  if (globals.wf?.stateReady?.() !== false && (hasChats() || kept().hcBackedUp)) backUp('live');
}

export const saveBackups = {
  list: async () => index().map(asBackup),

  async backupSave(slot) {
    if (globals.wf?.stateReady?.() === false) return { ok: false, error: 'Load a save first.' };
    return { ok: true, bytes: backUp(slot) };
  },

  async restoreSave({ label, slot, at }) {
    const entry = index().find(
      (one) => SAVES[one.save].title === label && one.slot === slot && one.at === at,
    );
    const state = entry && fromShelf<ModState>(fileOf(entry));
    if (!state) return { ok: false, error: 'That backup is no longer there. Choose another.' };
    if (hasChats()) backUp('before');
    // Another save's data does not turn this save into that one.
    gameLevers().restore(isCurrent(entry) ? state : { ...state, hcSaveId: kept().hcSaveId });
    return { ok: true };
  },

  async clearAll(everySave) {
    const going = index().filter((entry) => everySave || isCurrent(entry));
    for (const entry of going) shelve(fileOf(entry), null);
    shelve('index', everySave ? [] : index().filter((entry) => !isCurrent(entry)));
    return { ok: true, count: going.length };
  },

  async offer() {
    const entry = lostData();
    return entry ? { ...asBackup(entry), fit: 'the same save', review: isAhead(entry) } : null;
  },

  /** This module knows its backups at once, so it keeps nobody waiting over a save that has none. */
  fresh: () => !hasChats() && lostData() !== undefined,
} satisfies Backups;
