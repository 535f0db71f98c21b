import type { Bond } from '../../../core/brain/bond';

/** The played Ruza whose start sheet is open, or need not be shown again in this save. */
export const bondAsked = new Set<string>();

/** By played Zoi, an answer that was read while the hub showed, so that the sheet opens at once. */
export const bondWarm = new Map<string, Bond>();

/** Lets the sheet ask that Zoi again, or everyone. */
export function bondAskAgain(who?: string | number | null): void {
  for (const marks of [bondAsked, bondWarm]) {
    if (who === null || who === undefined) marks.clear();
    else marks.delete(String(who));
  }
}
