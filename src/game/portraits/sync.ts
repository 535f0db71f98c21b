import { fresh } from '../../core/async';
import { errorText } from '../../core/basics/text';
import { callOn } from '../../core/command';
import { gameLoadSeq, IN_GAME } from '../../core/host-env';
import { log } from '../../core/log';
import { clock } from '../../core/session';
import { forgetPortraits, outdatePortrait, portraitsCopied } from './addresses';
import { loadZoiPhotos } from './album';
import { checkViewReads, exportPortraits } from './export';
import { findAppRoot, findDataRoot } from './folders';
import { findPlaythrough, likelyPlaythrough, takePlaythrough } from './playthrough';
import { loadedSaveName } from './save-name';
import { savesFolder, slotsOldestFirst } from './slots';

const SLOTS_COPIED = 8;

interface Copying {
  /** Also when nothing was saved since. */
  again?: boolean;
  /** Every slot, in place of the newest few. */
  allSlots?: boolean;
  background?: boolean;
}

const copies = {
  running: null as Promise<void> | null,
  /** A run is abandoned, never cancelled: it looks at this token before each export. */
  run: 0,
  /** The time of the newest slot that has been copied. */
  from: '',
  /** How many pictures the last finished run copied. */
  last: null as number | null,
  /** How many of them were the player's own picture files. */
  own: 0,
};

async function copyPortraits({ again, allSlots, background = false }: Copying): Promise<void> {
  copies.run++;
  if (again) copies.from = '';
  const current = fresh(() => [copies.run]);
  const load = gameLoadSeq();
  const ask = callOn(background);
  const [app, household, data, name] = await Promise.all([
    findAppRoot(),
    ask('household.get_members').then((answer) => answer ?? {}),
    findDataRoot(),
    loadedSaveName(background),
  ]);
  const saves = savesFolder(app);
  if (!app || !saves) return;
  const folders = { app, saves, data };
  const pick = await findPlaythrough({ ask, load, household, name, folders, allSaves: allSlots, current });
  if (!pick || !current()) return;

  const { folder } = pick;
  const since = folder === likelyPlaythrough() ? copies.from : '';
  const slots = slotsOldestFirst(pick.slots, folder);
  // A list without its saves says nothing new.
  if (folder && !slots.length) return;
  const newest = slots[slots.length - 1]?.saved_time ?? '';
  if (since && newest === since) return;
  takePlaythrough(pick, copyPortraitsAnew);
  if (!folder) return pick.provisional ? undefined : forgetPortraits();
  void loadZoiPhotos(folder);

  const saved = slots
    .slice(allSlots ? 0 : -SLOTS_COPIED)
    .filter(({ saved_time = '' }) => !since || saved_time > since);
  const { copied, custom, kept } = await exportPortraits(folder, saved, folders, current);
  if (!current()) return;
  const sameFaces = since && copied === 0 && custom === copies.own;
  Object.assign(copies, { from: newest, last: copied + custom, own: custom });
  const counts = { playthrough: folder, slots: saved.length, copied, custom, kept };
  log.info('portraits', 'portraits copied into Nimbla', counts);
  checkViewReads(folder);
  // New addresses make every screen, and the phone, load every picture again.
  if (!sameFaces) portraitsCopied(folder);
}

/** Has the game copy the loaded playthrough's portraits to where the view can load them. One run at a time. */
export function syncPortraits(how: Copying = {}): Promise<void> {
  if (copies.running) return copies.running;
  if (!IN_GAME || (how.background && clock.paused)) return Promise.resolve();
  const running: Promise<void> = copyPortraits(how)
    .catch((error) => log.warn('portraits', 'portrait copy failed', { error: errorText(error) }))
    .finally(() => {
      if (copies.running === running) copies.running = null;
    });
  copies.running = running;
  return running;
}

/** Abandons the run under way and starts over: another save may have other Ruza. */
export function copyPortraitsAnew(allSlots = false): Promise<void> {
  Object.assign(copies, { running: null, run: copies.run + 1 });
  return syncPortraits({ again: true, allSlots });
}

/** Copies them all again, and gives their number; null when the saves could not be read. */
export async function refreshPortraits(): Promise<number | null> {
  copies.last = null;
  await copyPortraitsAnew(true);
  return copies.last;
}

/** A Zoi who has grown up needs a new picture. */
export function retakePortrait(id: string): void {
  outdatePortrait(id);
  void syncPortraits({ again: true });
}
