/** Which playthrough (the game's save folder) is loaded. */
import type { Ask } from '../../core/commands';
import type { Household } from '../../core/commands/people';
import { gameLoadSeq } from '../../core/host-env';
import { log } from '../../core/log';
import { type Folders, sayPick, slotByTestExports } from './export';
import { doubtSaveName, loadedSaveName, saveNameLate, saveNameWaitMs } from './save-name';
import { foldersNewestFirst, type Slot, slotsNamed, slotsOfHousehold, usableSlots } from './slots';

/** The loaded save is nearly always among the newest. */
const NEWEST_SAVES = 30;
const ALL_SAVES = 1000;
const SAVE_REASK_MS = 5000;
const HOLD_SLACK_MS = 50;

export interface Pick {
  /** Empty when no save fits: the game that is played was never saved. */
  folder: string;
  load: number;
  slots: Slot[];
  /** Made without the save's name, which may still come. */
  provisional: boolean;
}

/** What a pick goes by. */
interface Clues {
  ask: Ask;
  /** The load that they were read under. */
  load: number;
  household: Household;
  /** The loaded save's name; empty while nobody says it. */
  name: string;
  folders: Folders;
  /** Also when they have been looked through for this load and name. */
  allSaves?: boolean;
  current(): boolean;
}

let picked: Pick | null = null;
/** The load and the name for which all saves have been looked through. */
let searched = '';

const pickOfThisLoad = () => (picked?.load === gameLoadSeq() ? picked : null);

export const playthroughPending = (): boolean => pickOfThisLoad()?.provisional ?? false;

/** Also while it is only a guess. */
export const likelyPlaythrough = (): string => pickOfThisLoad()?.folder ?? '';

/** Empty until it is certain: nothing is filed under a guessed folder. */
export const playthrough = (): string => (playthroughPending() ? '' : likelyPlaythrough());

export const neverSaved = (): boolean => pickOfThisLoad()?.folder === '' && !playthroughPending();

const sayNamed = (folder: string) =>
  sayPick(`the loaded playthrough is ${folder}, by the loaded save's name`);

async function loadedSlot(slots: Slot[], { household, name, folders, current }: Clues) {
  const named = name ? slotsNamed(slots, name) : slots;
  const tested = await slotByTestExports(named, household, folders, current);
  return tested ?? (name ? named : slotsOfHousehold(slots, household))[0];
}

/** Null when the game does not say enough yet. */
export async function findPlaythrough(clues: Clues): Promise<Pick | null> {
  const { ask, load, household, name, allSaves } = clues;
  const search = `${load} ${name}`;
  let slots: Slot[] | null = [];
  let loaded: Slot | undefined;
  for (const limit of allSaves || search !== searched ? [NEWEST_SAVES, ALL_SAVES] : [NEWEST_SAVES]) {
    slots = usableSlots(await ask('game.list_saves', { include_autosave: true, limit }), household);
    if (!slots) return null;
    const named = name ? foldersNewestFirst(slotsNamed(slots, name)) : [];
    // Only the household can tell them apart.
    if (named.length > 1 && !household.members) return null;
    loaded = await loadedSlot(slots, clues);
    if (loaded) break;
  }
  if (name && loaded) sayNamed(loaded.folder);
  // Its save may be gone or in the making, or the player has gone over to a household that no save was made in.
  const folder = loaded?.folder ?? (name ? playthrough() : likelyPlaythrough());
  if (name && !folder) doubtSaveName();
  const provisional = !name && saveNameWaitMs() > 0 && slots.some((slot) => slot.folder !== folder);
  if (!name && !household.members && !provisional) return null;
  searched = search;
  return { folder, load, slots, provisional };
}

const waits = (pick: Pick): boolean => pick === pickOfThisLoad() && pick.provisional;

function settle(pick: Pick, name: string, readAgain: () => void): void {
  if (!waits(pick)) return;
  if (!name && saveNameWaitMs()) return askAgainLater(pick, readAgain);
  const named = slotsNamed(pick.slots, name)[0]?.folder ?? '';
  if (name && named !== pick.folder) {
    const words = 'the first pick was not the loaded playthrough; the portraits are read again';
    log.info('portraits', words, { from: pick.folder, to: named });
    picked = null;
    return readAgain();
  }
  pick.provisional = false;
  if (name) return sayNamed(named);
  const why = saveNameLate() ? 'no answer' : 'not named';
  log.info('portraits', `the loaded playthrough stays ${pick.folder}`, { why });
}

function askAgainLater(pick: Pick, readAgain: () => void): void {
  const ask = async () => waits(pick) && settle(pick, await loadedSaveName(true), readAgain);
  setTimeout(ask, SAVE_REASK_MS);
}

/** `readAgain` is called when the save's name comes late and speaks against the pick. */
export function takePlaythrough(pick: Pick, readAgain: () => void): void {
  picked = pick;
  if (!pick.provisional) return;
  askAgainLater(pick, readAgain);
  // The background line can stand still while the player keeps texting; the limit does not depend on it.
  setTimeout(settle, saveNameWaitMs() + HOLD_SLACK_MS, pick, '', readAgain);
}
