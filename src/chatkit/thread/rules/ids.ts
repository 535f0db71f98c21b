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

/** By the id of the game's copy, the one that a text had on the phone until that came. */
const firstIds = new Map<string, string>();

export const noteCopy = (first: string, copy: string): void => void firstIds.set(copy, first);

/** Stays the same for as long as the page does: a menu or a reply may have been opened before the copy came. */
export const firstId = <Id>(id: Id): Id | string => firstIds.get(String(id)) ?? id;

/** What the game calls the text by now. */
export const idThere = <Id>(id: Id): Id | string =>
  [...firstIds].find(([, first]) => first === id)?.[0] ?? id;

export function find<T extends MayHaveId>(list: readonly (T | null | undefined)[], id: unknown): T | null {
  const first = firstId(id);
  return list.find((entry) => entry && firstId(entry.id) === first) ?? null;
}
