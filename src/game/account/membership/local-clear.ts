/**
 * The chats that a deletion request clears on this PC, once the service has deleted its part. The settings name
 * the saves that wait for it, so nothing is forgotten with the key, by a failure or while another save is played.
 */
import { forgetReasons } from '../../../conversations/blocks';
import { sameLoad } from '../../../core/async';
import { errorText, isRecord } from '../../../core/basics/text';
import { door } from '../../../core/door';
import { saveGame, saveState } from '../../../core/host-env';
import { log } from '../../../core/log';
import { services } from '../../../core/services';
import { sharedCfg } from '../../../core/settings';
import { BACKUPS_KEPT, type PrivacyAnswer } from '../../../screens/account/rules/privacy';
import { patNewsSet } from '../../../screens/account/state/news';
import { privacyInSight } from '../../../screens/account/state/privacy';
import { bondAskAgain } from '../../../screens/people/bond/asked';
import { convos } from '../../store/records';
import { ownerKnown } from '../../town/contacts';

type Cleared = Pick<PrivacyAnswer, 'cleared' | 'notCleared' | 'backupsKept'>;

/** The request of an older build may name no save: then the loaded one is meant. */
const ANY_SAVE = '';

const waiting = (): string[] => sharedCfg().clearOwed ?? [];

export const withOwed = (save = ANY_SAVE): string[] => [...waiting(), save];

/** Throws when a chat was not cleared, so that the save goes on waiting. */
async function clearChats(): Promise<void> {
  const loadUnchanged = sameLoad();
  for (const { who } of await door.chat.talkChats()) {
    if (!loadUnchanged()) break;
    const answer = await door.chat.clearTalk(String(who));
    if (isRecord(answer) && answer.ok === false) throw new Error('a Talk chat was not cleared');
    bondAskAgain(String(who));
  }
  if (!loadUnchanged()) throw new Error('another save was loaded meanwhile');
  await door.threads.clear(Object.keys(convos()));
  Object.values(convos()).forEach(forgetReasons);
  delete saveState().hcSetAside;
  saveState().hcPrivCleared = Date.now();
  saveGame();
  log.info('link', 'local chats cleared after the deletion request was carried out');
}

/** False when they stay. */
async function clearBackups(save: string): Promise<boolean> {
  const backup = services.HalcyraBackup;
  if (!backup?.clearAll) return true;
  const isLoaded = save !== ANY_SAVE && save === saveState().hcSaveId;
  const answer = isLoaded ? await backup.clearAll(false).catch(() => null) : null;
  if (answer?.ok) log.info('link', "this save's backups cleared too", { count: answer.count });
  else log.warn('link', 'the backups were not cleared', { save_loaded: isLoaded });
  return answer?.ok === true;
}

async function clearLoadedSave(): Promise<Cleared> {
  if (waiting().length === 0) return {};
  const save = waiting().find((id) => id === ANY_SAVE || id === saveState().hcSaveId);
  if (save === undefined) return { notCleared: 'in this save' };
  try {
    if (!ownerKnown()) throw new Error('the save is still being read');
    await clearChats();
  } catch (failure) {
    log.warn('link', 'the local chats were not cleared', { error: errorText(failure) });
    return { notCleared: 'yet' };
  }
  const backupsCleared = await clearBackups(save);
  door.cfg.update({ clearOwed: waiting().filter((id) => id !== save) });
  return { cleared: true, ...(!backupsCleared && { backupsKept: true }) };
}

let clearing: Promise<Cleared> | null = null;

/** Clears the loaded save if it waits for that. The game's own look and the phone's share one clear and its outcome. */
export function clearOwed(): Promise<Cleared> {
  clearing ??= clearLoadedSave().finally(() => {
    clearing = null;
  });
  return clearing;
}

/** The same with nobody asking, as when the save was only now loaded. */
export async function clearUnasked(): Promise<void> {
  if (waiting().length === 0 || !ownerKnown()) return;
  const { backupsKept } = await clearOwed();
  if (backupsKept && !privacyInSight()) patNewsSet(BACKUPS_KEPT);
}
