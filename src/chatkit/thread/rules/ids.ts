const RANDOM_IDS = 36 ** 4;

interface MayHaveId {
  id?: string;
}

/** Ids are only ever compared whole, as text. */
export const newId = (): string =>
  `m${Date.now().toString(36)}${Math.floor(Math.random() * RANDOM_IDS).toString(36)}`;

/** Gives an id to every entry without one; true when there was such an entry. */
export function ensureIds(list: readonly (MayHaveId | null | undefined)[]): boolean {
  let gave = false;
  for (const entry of list) {
    if (!entry || entry.id) continue;
    entry.id = newId();
    gave = true;
  }
  return gave;
}

export function find<T extends MayHaveId>(list: readonly (T | null | undefined)[], id: unknown): T | null {
  return list.find((entry) => entry && entry.id === id) ?? null;
}
