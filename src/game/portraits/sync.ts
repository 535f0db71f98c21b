import { fresh } from '../../core/async';
import { errorText } from '../../core/basics/text';
import { callOn } from '../../core/command';
import type { Household } from '../../core/commands/people';
import { gameLoadSeq, IN_GAME } from '../../core/host-env';
import { log } from '../../core/log';
import { clock } from '../../core/session';
import { outdatePortrait, portraitsCopied } from './addresses';
import { loadZoiPhotos } from './album';
import { checkViewReads, exportPortraits, type Folders, sayPick, slotByTestExports } from './export';
import { findAppRoot, findDataRoot } from './folders';
import { loadedSaveName, saveNameLate, saveNameWaitMs } from './save-name';
import { type Slot, savesFolder, slotNamed, slotsOfHousehold, slotsToExport, usableSlots } from './slots';

const SAVES_LISTED = 30;
const SAVE_REASK_MS = 5000;
const HOLD_SLACK_MS = 50;

/** The playthrough (the game's save folder) that is taken to be loaded. */
interface Pick {
  folder: string;
  load: number;
  slots: Slot[];
  /** A guess among several playthroughs, held while the save's name may still come. */
  provisional: boolean;
}

const copies = {
  running: null as Promise<void> | null,
  /** A run is abandoned, never cancelled: it looks at this token before each export. */
  run: 0,
  /** The time of the newest slot that has been exported. */
  from: '',
  pick: null as Pick | null,
  /** How many pictures the last finished run copied. */
  last: null as number | null,
};

const pickOfThisLoad = () => (copies.pick?.load === gameLoadSeq() ? copies.pick : null);

export const playthroughPending = (): boolean => pickOfThisLoad()?.provisional ?? false;

/** Empty until it is certain: nothing is filed under a guessed folder. */
export const playthrough = (): string => (playthroughPending() ? '' : (pickOfThisLoad()?.folder ?? ''));

const sayNamed = (folder: string) =>
  sayPick(`the loaded playthrough is ${folder}, by the loaded save's name`);

const waits = (pick: Pick): boolean => pick === pickOfThisLoad() && pick.provisional;

async function settle(pick: Pick, name: string): Promise<void> {
  if (!waits(pick)) return;
  if (!name && saveNameWaitMs()) return askAgainLater(pick);
  pick.provisional = false;
  const named = slotNamed(pick.slots, name)?.folder;
  if (named === pick.folder) return sayNamed(named);
  if (!named) {
    const silence = saveNameLate() ? 'no answer' : 'not named';
    return log.info('portraits', `the loaded playthrough stays ${pick.folder}`, {
      why: name ? 'unknown name' : silence,
    });
  }
  const words = 'the first pick was not the loaded playthrough; the portraits are read again';
  log.info('portraits', words, { from: pick.folder, to: named });
  copies.pick = null;
  copies.run++;
  await copies.running;
  if (pick.load === gameLoadSeq()) await copyPortraitsAnew();
}

function askAgainLater(pick: Pick): void {
  setTimeout(async () => waits(pick) && settle(pick, await loadedSaveName(true)), SAVE_REASK_MS);
}

function hold(pick: Pick): void {
  askAgainLater(pick);
  // The background line can stand still while the player keeps texting; the limit does not depend on it.
  setTimeout(settle, saveNameWaitMs() + HOLD_SLACK_MS, pick, '');
}

/** A slot of the loaded playthrough; none when neither the save's name nor the test exports tell. */
async function provenSlot(
  slots: Slot[],
  household: Household,
  name: string,
  folders: Folders,
  current: () => boolean,
) {
  if (!household.household_id) return undefined;
  const named = slotNamed(slots, name);
  if (named) sayNamed(named.folder);
  return named ?? slotByTestExports(slots, household, folders, current);
}

async function copyPortraits(force: boolean, background: boolean): Promise<void> {
  const load = gameLoadSeq();
  copies.run++;
  const current = fresh(() => [copies.run]);
  const ask = callOn(background);
  const [app, listed, household, data, name] = await Promise.all([
    findAppRoot(),
    ask('game.list_saves', { include_autosave: true, limit: SAVES_LISTED }),
    ask('household.get_members').then((answer) => answer ?? {}),
    findDataRoot(),
    loadedSaveName(background),
  ]);
  const saves = savesFolder(app);
  if (!app || !saves) return;
  const folders = { app, saves, data };
  const slots = usableSlots(listed);
  const proven = await provenSlot(slots, household, name, folders, current);
  const chosen = proven ?? slotsOfHousehold(slots, household)[0] ?? slots[0];
  if (!chosen || !current()) return;

  const { folder } = chosen;
  const exported = slotsToExport(slots, folder);
  const newest = exported[exported.length - 1] ?? chosen;
  const nothingNew =
    newest.saved_time && newest.saved_time === copies.from && pickOfThisLoad()?.folder === folder;
  if (nothingNew && !force) return;
  const provisional = !name && saveNameWaitMs() > 0 && slots.some((slot) => slot.folder !== folder);
  copies.pick = { folder, load, slots, provisional };
  if (provisional) hold(copies.pick);
  void loadZoiPhotos(folder);

  const counts = await exportPortraits(exported, newest, folders, current);
  if (!current()) return;
  copies.from = newest.saved_time ?? '';
  copies.last = counts.copied + counts.custom;
  log.info('portraits', 'portraits copied into Nimbla', {
    playthrough: folder,
    slots: exported.length,
    ...counts,
  });
  checkViewReads();
  portraitsCopied();
}

/** Has the game copy the loaded playthrough's portraits to where the view can load them. One run at a time. */
export function syncPortraits(force: boolean, background = false): Promise<void> {
  if (copies.running) return copies.running;
  if (!IN_GAME || (background && clock.paused)) return Promise.resolve();
  const running: Promise<void> = copyPortraits(force, background)
    .catch((error) => log.warn('portraits', 'portrait copy failed', { error: errorText(error) }))
    .finally(() => {
      if (copies.running === running) copies.running = null;
    });
  copies.running = running;
  return running;
}

/** Abandons the run under way and starts over: another save may have other Ruza. */
export function copyPortraitsAnew(): Promise<void> {
  Object.assign(copies, { running: null, from: '', run: copies.run + 1 });
  return syncPortraits(true);
}

/** Copies them all again, and gives their number; null when the saves could not be read. */
export async function refreshPortraits(): Promise<number | null> {
  copies.last = null;
  await copyPortraitsAnew();
  return copies.last;
}

/** A Zoi who has grown up needs a new picture. */
export function retakePortrait(id: string): void {
  outdatePortrait(id);
  void syncPortraits(true);
}
