import { findList } from '../../core/answer';
import { fullName, idHash } from '../../core/basics/text';
import type { SaveSlot } from '../../core/commands/files';
import type { Household } from '../../core/commands/people';

/** One save of a playthrough. The game keeps a Zoi's portrait in the slot in which it was made. */
export type Slot = SaveSlot & { folder: string };

export function slotsOfHousehold(slots: Slot[], { members = [] }: Household): Slot[] {
  const names = members.map((member) => fullName(member).toLowerCase());
  return slots.filter((slot) => names.includes(fullName(slot).toLowerCase()));
}

/** The household's own come first: slots of two playthroughs may have one name. Null when it is no list of saves. */
export function usableSlots(answer: unknown, household: Household): Slot[] | null {
  const listed = findList(answer, 'saves', 'slots') as Slot[] | null;
  if (!listed) return null;
  const slots = listed.filter((slot) => slot.folder && !slot.is_broken);
  return [...new Set([...slotsOfHousehold(slots, household), ...slots])];
}

export const slotsNamed = (slots: Slot[], name: string): Slot[] =>
  slots.filter(({ file, folder }) => file === name || folder === name);

function oldestFirst({ saved_time: a = '' }: Slot, { saved_time: b = '' }: Slot): number {
  return Number(a > b) - Number(a < b);
}

export const foldersNewestFirst = (slots: Slot[]): string[] => [
  ...new Set([...slots].sort((a, b) => oldestFirst(b, a)).map(({ folder }) => folder)),
];

/** Oldest first, so that a newer picture replaces an older one and nobody is left without. */
export const slotsOldestFirst = (slots: Slot[], playthrough: string): Slot[] =>
  slots.filter(({ folder }) => folder === playthrough).sort(oldestFirst);

export const cleanedName = (playthrough: string): string => playthrough.replace(/[^\w-]/g, '_');

/** A playthrough's name in paths and addresses. In other scripts all are alike once cleaned, so a number tells them apart. */
export const pathName = (playthrough: string): string =>
  /[^ -~]/.test(playthrough)
    ? `${cleanedName(playthrough)}_${idHash(playthrough).toString(36)}`
    : cleanedName(playthrough);

/**
 * Where the view finds a playthrough's portraits. The game adds and replaces pictures but takes none away, so in one
 * folder for all, whoever has no portrait would show that of their namesake by id in another family.
 */
export const viewFolder = (playthrough: string): string => `pics/p2/${pathName(playthrough)}`;

/** Null when the app is not installed where the saves can be found from. */
export function savesFolder(appRoot: string | null): string | null {
  const at = appRoot?.lastIndexOf('/Mods/') ?? -1;
  return at < 0 ? null : `${appRoot?.slice(0, at)}/SaveGames`;
}

export const portraitFolder = (saves: string, { folder, file }: Slot): string =>
  `${saves}/${folder}/${file || folder}/Portrait`;
