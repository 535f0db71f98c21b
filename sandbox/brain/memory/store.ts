import type { MemoryRecord, Opinion, ProfileCard, When } from '../../../src/core/brain/memory';
import { now } from '../../world/world';
import { kept, town } from '../surroundings';
import { clockLabel } from '../words';

/** All that one Zoi keeps about one person. */
export interface Entry {
  memory?: MemoryRecord;
  nickname?: string;
  notes?: string;
  opinion?: Opinion;
  /** Who put the number into the phone; absent when the app did not. */
  savedBy?: string;
}

interface Minds {
  /** By owner, then by whom it is about. */
  entries: Record<string, Record<string, Entry>>;
  /** What the player wrote on each Zoi's card. */
  cards: Record<string, ProfileCard>;
}

declare module '../../../src/core/host-env' {
  interface SaveState {
    hcMinds?: Minds;
  }
}

/** Stands for the player where a Zoi's id would. */
export const PLAYER = 'talk';

export function minds(): Minds {
  const state = kept();
  state.hcMinds ??= { entries: {}, cards: {} };
  return state.hcMinds;
}

/** Reading leaves the save as it is. */
export const entriesOf = (owner: string): Record<string, Entry> => kept().hcMinds?.entries[owner] ?? {};

export const entryOf = (owner: string, about: string): Entry => entriesOf(owner)[about] ?? {};

export function openEntry(owner: string, about: string): Entry {
  const { entries } = minds();
  const entry = entryOf(owner, about);
  entries[owner] = { ...entries[owner], [about]: entry };
  return entry;
}

export function openMemory(owner: string, about: string): MemoryRecord {
  const entry = openEntry(owner, about);
  entry.memory ??= { summary: '', items: [] };
  return entry.memory;
}

/** "Tuesday 21:15". */
export function presentLabel(): string {
  const moment = now(town());
  return `${moment.weekday} ${clockLabel(moment)}`;
}

export function presentWhen(): When {
  const moment = now(town());
  return { day: moment.day, t: clockLabel(moment), wd: moment.weekday, season: moment.season };
}
