import { sameLoad } from '../../../core/async';
import { isRecord } from '../../../core/basics/text';
import { door } from '../../../core/door';
import { saveGame, saveState } from '../../../core/host-env';
import { log } from '../../../core/log';
import { services } from '../../../core/services';
import { bondAskAgain } from '../../../screens/people/bond/asked';
import { convos } from '../../store/records';

export interface LocalClear {
  /** The backups went too. */
  backups: boolean;
  /** They belong to another save than the loaded one. */
  elsewhere?: boolean;
}

export const privSaveId = (): string => String(saveState().hcSaveId ?? '');

/** Throws when a chat was not cleared, so that the request does not count as done. */
async function clearChats(): Promise<void> {
  for (const { who } of await door.chat.talkChats()) {
    const answer = await door.chat.clearTalk(String(who));
    if (isRecord(answer) && answer.ok === false) throw new Error('a Talk chat was not cleared');
    bondAskAgain(String(who));
  }
  await door.threads.clear(Object.keys(convos()));
  saveState().hcPrivCleared = Date.now();
  saveGame();
  log.info('link', 'local chats cleared after the deletion request was carried out');
}

function backupsKept(why: string, elsewhere = false): LocalClear {
  log.warn('link', `the backups were not cleared: ${why}`);
  return { backups: false, elsewhere };
}

/** Clears the loaded save's chats, and its backups when it is the save that the request was sent from. */
export async function privFinishLocal(saveId: string | undefined): Promise<LocalClear> {
  const loadUnchanged = sameLoad();
  await clearChats();
  const backup = services.HalcyraBackup;
  if (!backup?.clearAll) return { backups: true };
  if (!saveId) return backupsKept('the request names no save');
  if (saveId !== privSaveId()) return backupsKept('another save is loaded', true);
  if (!loadUnchanged()) return backupsKept('a save was loaded meanwhile');
  const answer = await backup.clearAll(false).catch(() => null);
  if (!answer?.ok) return backupsKept('the backup module did not clear them');
  log.info('link', "this save's backups cleared too", { count: answer.count });
  return { backups: true };
}
