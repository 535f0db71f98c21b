/**
 * What other rooms ask of profile cards, memory screens and photos, none of which is built yet.
 * Each function gives the answer that its callers take as "nothing there".
 */

/** A photo that the player chose for a Zoi, as a data address. */
export const zoiPhoto = (_id: string): string | null => null;

export const setZoiPhoto = (_id: string, _photo: string) => ({
  ok: false,
  error: 'That photo could not be used.',
});

/** By Zoi id, a fingerprint of the stored photo. */
export const photoVersions = (): Record<string, string> => ({});

/** Reads the played Zoi's bond while the hub shows, so that the start sheet can open at once. */
export function bondWarmUp(): void {}
