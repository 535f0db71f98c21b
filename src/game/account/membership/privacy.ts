/** A deletion request, and the part of it that the game carries out once the service has done its own. */
import { errorText } from '../../../core/basics/text';
import { door } from '../../../core/door';
import { gameLoadSeq } from '../../../core/host-env';
import { log } from '../../../core/log';
import { sharedCfg } from '../../../core/settings';
import { askService } from '../../../screens/account/api';
import {
  cleanDeletion,
  isAccepted,
  type PrivacyAnswer,
  type PrivacyArgs,
} from '../../../screens/account/rules/privacy';
import { NO_KEY } from '../../../screens/account/rules/usage';
import { kdTake } from '../../../screens/account/state/key';
import { askBackup, forgetKey, privKey, sameKey } from '../saved-key';
import { type LocalClear, privFinishLocal, privSaveId } from './local-clear';
import { keyChanged } from './store';

async function privacyApi(path: string, body?: object): Promise<PrivacyAnswer> {
  const answer = await kdTake(() => askService(path, { key: privKey(), body }));
  return { status: answer.status, body: cleanDeletion(answer.body) };
}

async function request(args: PrivacyArgs): Promise<PrivacyAnswer> {
  const [scope, clearLocal] = [args.scope === 'all' ? 'all' : 'data', Boolean(args.clearLocal)];
  const [save, load] = [privSaveId(), gameLoadSeq()];
  const answer = await privacyApi('/privacy/delete-request', { scope });
  if (!isAccepted(answer)) return answer;
  const fromSave = save && clearLocal && load === gameLoadSeq() && { save };
  const id = String(answer.body.request_id);
  door.cfg.update({
    privacy: { id, clearLocal, done: false, scope: answer.body.scope || scope, ...fromSave },
  });
  return answer;
}

async function forgetDeletedKey(): Promise<void> {
  const copyDropped = forgetKey('privacy_forgot', {}, { linkWait: null });
  keyChanged('delete');
  log.info('link', 'key forgotten after the deletion request was carried out');
  await copyDropped;
}

/** By request. The game's own look and the phone's can arrive at the same moment, and share one. */
const privFinishing = new Map<string, Promise<LocalClear | null>>();

/** Null when it failed; the request then stays open here, and the next look tries again. */
async function clearOnce(
  record: NonNullable<ReturnType<typeof sharedCfg>['privacy']>,
): Promise<LocalClear | null> {
  await askBackup((backup) => backup.keyLogClear?.());
  const result = await privFinishLocal(record.save).catch((failure) => {
    log.warn('link', 'the local chats were not cleared', { error: errorText(failure) });
    return null;
  });
  if (!result) privFinishing.delete(record.id);
  // A newer request may have taken the record meanwhile.
  else if (sharedCfg().privacy?.id === record.id) door.cfg.update({ privacy: { ...record, done: true } });
  return result;
}

async function status(): Promise<PrivacyAnswer> {
  const keyUnchanged = sameKey();
  const answer = await privacyApi('/privacy/status');
  const { body } = answer;
  if (answer.status !== 200 || body.status !== 'deleted') return answer;
  if (body.scope === 'all' && keyUnchanged()) {
    answer.forgot = true;
    await forgetDeletedKey();
  }
  const record = sharedCfg().privacy;
  if (!record?.clearLocal || record.done || String(record.id) !== String(body.request_id)) return answer;
  const clearing = privFinishing.get(record.id) ?? clearOnce(record);
  privFinishing.set(record.id, clearing);
  const result = await clearing;
  if (!result) return answer;
  return {
    ...answer,
    cleared: true,
    ...(!result.backups && { backupsKept: true, backupsElsewhere: result.elsewhere }),
  };
}

const OPERATIONS = new Map<string, (args: PrivacyArgs) => Promise<PrivacyAnswer>>([
  ['status', status],
  ['request', request],
  ['cancel', () => privacyApi('/privacy/cancel', {})],
]);

export async function privacyRun(op: unknown, args?: PrivacyArgs | null): Promise<PrivacyAnswer> {
  if (!privKey()) return NO_KEY;
  return OPERATIONS.get(String(op))?.(args ?? {}) ?? { status: 0, body: { error: 'bad_op' } };
}
