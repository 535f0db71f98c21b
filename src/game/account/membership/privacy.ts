/** A deletion request, and the part of it that the game carries out once the service has done its own. */
import { door } from '../../../core/door';
import { log } from '../../../core/log';
import { saveId } from '../../../core/save-id';
import { sharedCfg } from '../../../core/settings';
import { askService } from '../../../screens/account/api';
import {
  cleanDeletion,
  type Deletion,
  isAccepted,
  type PrivacyAnswer,
  type PrivacyArgs,
} from '../../../screens/account/rules/privacy';
import { NO_KEY } from '../../../screens/account/rules/usage';
import { kdTake } from '../../../screens/account/state/key';
import { askBackup, forgetKey, privKey, sameKey } from '../saved-key';
import { clearOwed, withOwed } from './local-clear';
import { keyChanged } from './store';

/** The service's clock and this PC's may differ by hours. */
const SAME_REQUEST_MS = 86_400_000;

async function privacyApi(path: string, body?: object): Promise<PrivacyAnswer> {
  const answer = await kdTake(() => askService(path, { key: privKey(), body }));
  return { status: answer.status, body: cleanDeletion(answer.body) };
}

/** Kept before it is sent: the service may take a request whose answer is lost. */
async function request(args: PrivacyArgs): Promise<PrivacyAnswer> {
  const [scope, clearLocal] = [args.scope === 'all' ? 'all' : 'data', Boolean(args.clearLocal)];
  const earlier = sharedCfg().privacy ?? null;
  const at = Date.now();
  const record = { id: '', clearLocal, done: false, scope, at, ...(clearLocal && { save: saveId() }) };
  door.cfg.update({ privacy: record });
  const answer = await privacyApi('/privacy/delete-request', { scope });
  const { status, body } = answer;
  if (isAccepted(answer))
    door.cfg.update({ privacy: { ...record, id: String(body.request_id), scope: body.scope || scope } });
  else if (status > 0 && status < 500) door.cfg.update({ privacy: earlier });
  return answer;
}

/**
 * Never from a request that is done: it may be of long ago, and would clear the chats of today. Nor from one that was
 * made elsewhere, days after the one from here was lost on its way.
 */
function nameRequest({ status = '', request_id, created = '' }: Deletion): void {
  const { privacy } = sharedCfg();
  if (privacy?.id !== '' || !['pending', 'snoozed'].includes(status)) return;
  const isLater = Date.parse(created) - (privacy.at ?? Infinity) > SAME_REQUEST_MS;
  if (!isLater) door.cfg.update({ privacy: { ...privacy, id: String(request_id) } });
}

async function forgetDeletedKey(): Promise<void> {
  const copyDropped = forgetKey('privacy_forgot', {}, { linkWait: null });
  keyChanged('delete');
  log.info('link', 'key forgotten after the deletion request was carried out');
  await copyDropped;
}

/** The service has deleted its part. What is left to do here is noted first, since the key may go now. */
async function followDeletion({ scope, request_id }: Deletion, keyUnchanged: boolean) {
  const { privacy } = sharedCfg();
  const clears = privacy?.clearLocal && !privacy.done && String(privacy.id) === String(request_id);
  if (clears) door.cfg.update({ privacy: { ...privacy, done: true }, clearOwed: withOwed(privacy.save) });
  const clearing = clearOwed();
  // Another look may just have forgotten it.
  const forgot = scope === 'all' && (keyUnchanged || !privKey());
  if (forgot && privKey()) await forgetDeletedKey();
  if (clears) await askBackup((backup) => backup.keyLogClear?.());
  return { ...(forgot && { forgot }), ...(await clearing) };
}

async function status(): Promise<PrivacyAnswer> {
  const keyUnchanged = sameKey();
  const answer = await privacyApi('/privacy/status');
  const isDone = answer.status === 200 && answer.body.status === 'deleted';
  if (!isDone) nameRequest(answer.body);
  const here = isDone ? followDeletion(answer.body, keyUnchanged()) : clearOwed();
  return { ...answer, ...(await here) };
}

const OPERATIONS = new Map<string, (args: PrivacyArgs) => Promise<PrivacyAnswer>>([
  ['status', status],
  ['request', request],
  ['cancel', () => privacyApi('/privacy/cancel', {})],
]);

export async function privacyRun(op: unknown, args?: PrivacyArgs | null): Promise<PrivacyAnswer> {
  if (!privKey()) return { ...NO_KEY, ...(op === 'status' && (await clearOwed())) };
  return OPERATIONS.get(String(op))?.(args ?? {}) ?? { status: 0, body: { error: 'bad_op' } };
}
