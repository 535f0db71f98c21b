/*
 * Gathers the backups of saves, settings and photos into one object for the mod and starts their
 * timer. The timer and the drawer's button share one automatic backup, which follows the
 * autoBackup setting. Photos are kept as one record per folder, rewritten whole at each change.
 */
import type { BackupBrain } from '../../../src/core/brain/mod/folders';
import { GAME_FOLDER } from '../../game/folders';
import { gameLevers } from '../../host/game-page';
import { buttons, note, type Section } from '../../page/drawer/controls';
import { settings } from '../settings/record';
import { BACKUP_ID, fromShelf, shelve } from '../shelf';
import { backUpLatest, saveBackups } from './saves';
import { settingsBackup } from './settings';

const AUTOMATIC_MS = 180_000;

const album = (folder: string): Record<string, string> => fromShelf(`photos_${folder}`) ?? {};

const photoBackups = {
  photoAll: async (folder) => album(folder),
  photoPut: (folder, id, photo) => shelve(`photos_${folder}`, { ...album(folder), [id]: photo }),
  // Drops the photos that ids leaves out: from 1, 2 and 3 with ids 2 and 3, photo 1 goes.
  photoIndexPut(folder, ids) {
    const listed = Object.entries(album(folder)).filter(([id]) => ids.includes(id));
    shelve(`photos_${folder}`, Object.fromEntries(listed));
  },
} satisfies BackupBrain;

function backUpAutomatically(): void {
  if (settings.getCfg().autoBackup === false) return;
  backUpLatest();
  // While keys are pending, the settings may lack them, and a backup now could replace the fuller
  // key copy.
  if (!settings.keysPending()) settingsBackup.backupSettings(settings.getCfg());
}

export function startBackups(): BackupBrain {
  setInterval(backUpAutomatically, AUTOMATIC_MS);
  return {
    ID: BACKUP_ID,
    FOLDER: BACKUP_ID,
    FOLDER_PATH: `${GAME_FOLDER}/${BACKUP_ID}`.replace(/\//g, '\\'),
    ...saveBackups,
    ...settingsBackup,
    ...photoBackups,
  };
}

function updateTheMod(): void {
  backUpAutomatically();
  gameLevers().loseChats();
}

export const backupSection = (): Section => ({
  title: 'Backups',
  controls: [
    buttons(['Load this save without its chats', updateTheMod]),
    note(
      'As after an update of the mod. With automatic backups on, one is made first, and the chats come back.',
    ),
  ],
});
