import { gamePage } from '../host/game-page';

/** The backups lie under a mod id of their own, out of the way of the mod's updates. */
export const BACKUP_ID = 'Nimbla_Backups';

const SECTION = 'Backups';

/** The game cannot delete a file, so one that is gone is an empty one. */
export function shelve(name: string, value: unknown): void {
  gamePage().game.settings.set(SECTION, name, value === null ? '' : JSON.stringify(value), BACKUP_ID);
}

/** What cannot be read counts as gone. */
export function fromShelf<T>(name: string): T | null {
  try {
    return JSON.parse(gamePage().game.settings.get(SECTION, name, BACKUP_ID) || 'null');
  } catch {
    return null;
  }
}
