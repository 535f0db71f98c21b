import { call } from '../../core/command';
import type { Household } from '../../core/commands/people';
import { gate } from '../../core/gate';
import { log } from '../../core/log';
import { foldersNewestFirst, portraitFolder, type Slot, slotsOfHousehold, viewFolder } from './slots';

// The view cannot read the game's saves. The family-tree export can: it copies a folder's portraits
// next to the file that it writes.

const EXPORT_FRONT_MS = 3000;

export interface Folders {
  app: string;
  saves: string;
  data: string | null;
}

const said = { pick: '', viewReads: '' };

const viewTree = (playthrough: string) => `${viewFolder(playthrough)}/nimbla.ged`;

const treeInApp = ({ app }: Folders, playthrough: string) => `${app}/ui/phone/${viewTree(playthrough)}`;

async function exportTree(output_path: string, portrait_dir: string, household_id = 0): Promise<number> {
  const params = { output_path, household_id, portrait_dir };
  return (await call('gedcom.export', params))?.portraits_copied ?? 0;
}

export function sayPick(words: string, data?: unknown): void {
  if (said.pick !== words) log.info('portraits', words, data);
  said.pick = words;
}

/** When several playthroughs have this family, the loaded one is the one that holds this household's portraits. */
export async function slotByTestExports(
  slots: Slot[],
  household: Household,
  folders: Folders,
  current: () => boolean,
) {
  const candidates = foldersNewestFirst(slotsOfHousehold(slots, household));
  if (!household.household_id || candidates.length < 2) return undefined;
  const count = { candidates: candidates.length };
  for (const slot of candidates.flatMap((name) => slots.filter(({ folder }) => folder === name))) {
    if (!current()) return undefined;
    const [to, from] = [treeInApp(folders, slot.folder), portraitFolder(folders.saves, slot)];
    if (!(await exportTree(to, from, household.household_id))) continue;
    sayPick(`the loaded playthrough is ${slot.folder}`, count);
    return slot;
  }
  sayPick('could not tell which playthrough is loaded; using the first whose names fit', count);
  return undefined;
}

/** Copies one playthrough's portraits into the app's folder, by way of a kept copy when there is a data folder. */
export async function exportPortraits(
  playthrough: string,
  slots: Slot[],
  folders: Folders,
  current: () => boolean,
) {
  const copy = (to: string, from: string) => {
    if (!current()) return 0;
    gate.front(EXPORT_FRONT_MS);
    return exportTree(to, from);
  };
  const inApp = treeInApp(folders, playthrough);
  // Here pictures outlive their slots, and the updates that empty the app's folder.
  const kept = folders.data && `${folders.data}/Portraits/${playthrough}`;
  let copied = 0;
  for (const slot of slots) {
    copied += await copy(kept ? `${kept}/family_tree.ged` : inApp, portraitFolder(folders.saves, slot));
  }
  if (!kept) return { copied, custom: 0, kept: false };
  await copy(inApp, `${kept}/portraits`);
  const custom = await copy(inApp, `${folders.data}/Custom_Portraits/${playthrough}`);
  return { copied, custom, kept: true };
}

export function checkViewReads(playthrough: string): void {
  const request = new XMLHttpRequest();
  request.onloadend = () => {
    const reads = request.status === 200 || (request.status === 0 && request.responseText) ? 'yes' : 'no';
    if (reads !== said.viewReads) log.info('portraits', `the view can read the exported pictures: ${reads}`);
    said.viewReads = reads;
  };
  request.open('GET', `${viewTree(playthrough)}?t=${Date.now()}`);
  request.send();
}
