/** The qb edition's card on the AI provider screen: the pasted key, and what has been used of it. */
import { clearLimit } from '../../../ai/failures/limits';
import { cloudPatch } from '../../../ai/providers/cloud';
import { MAKER_DOMAIN } from '../../../ai/providers/hosts';
import { headerSafe, isCloud } from '../../../ai/providers/providers';
import { askConfirm } from '../../../chrome/dialogs/confirm';
import { onTap, setBusy, setDisabled } from '../../../chrome/kit/buttons';
import { fill } from '../../../chrome/kit/page';
import { infoRow } from '../../../chrome/kit/rows';
import { setStatus } from '../../../chrome/kit/states';
import { route } from '../../../chrome/screens';
import { $, setHidden, setText } from '../../../core/basics/dom';
import { door } from '../../../core/door';
import { log } from '../../../core/log';
import { sharedCfg } from '../../../core/settings';
import { askService } from '../../../screens/account/api';
import { limitRow } from '../../../screens/account/pages/limit-row';
import { messagesRow, voiceRow } from '../../../screens/account/rules/limits';
import { cleanUsage, NO_KEY, type UsageAnswer } from '../../../screens/account/rules/usage';
import { keyVerdict } from '../../../screens/account/rules/verdict';
import { drawProvider } from '../../provider/cloud/draw';
import { forgetKey, keyLog, privKey, sameKey } from '../saved-key';

/**
 * Keyed by the verdicts that turn a key down, so connect can look up its sentence by verdict; a
 * further kind of refusal needs an entry here.
 */
const REFUSALS = {
  dead: 'Nimbla AI does not accept this key.',
  unsure: 'Nimbla could not check this key. Try again in a few minutes.',
};

const keyBox = () => $<HTMLInputElement>('qb-key');

/**
 * An empty key gets NO_KEY without a request. Any other is sent to the service, and its answer
 * goes through cleanUsage with the present time.
 */
export async function usageOf(key: string): Promise<UsageAnswer> {
  if (!key) return NO_KEY;
  const { status, body } = await askService('/usage', { key });
  return { status, body: cleanUsage(body, Date.now()) };
}

/**
 * Without messages there is a single row, which tells a key that is dead from usage that could not
 * be loaded.
 */
function usageRows(answer: UsageAnswer): HTMLElement[] {
  const { messages, voice } = answer.body;
  if (!messages)
    return [infoRow(keyVerdict(answer) === 'dead' ? REFUSALS.dead : 'Could not load your usage right now.')];
  // Either limit may be missing, and a missing one leaves no row.
  return [messagesRow(messages, Date.now()), voiceRow(voice, Date.now())].flatMap((limit) =>
    limit ? [limitRow(limit)] : [],
  );
}

/** The saved key is never put back into its box. */
export async function drawKeyCard(): Promise<void> {
  // The check is taken before the request, so that an answer that comes after the key has changed
  // is not drawn over the newer card.
  const [key, unchanged] = [privKey(), sameKey()];
  keyBox().value = '';
  setText(
    $('qb-hint'),
    key ? 'Your key is saved on this PC. Paste another to replace it.' : `Get a key from ${MAKER_DOMAIN}.`,
  );
  setStatus($('qb-status'), '');
  setDisabled($('qb-remove'), !key);
  setHidden($('qb-usage'), !key);
  // The hint and the buttons are brought up to date in any case; the service is asked only while
  // its rows can be seen.
  if (!key || route.screen !== 'ai' || !isCloud(sharedCfg())) return;
  fill($('qb-usage-rows'), [infoRow('Loading...')]);
  const answer = await usageOf(key);
  if (unchanged()) fill($('qb-usage-rows'), usageRows(answer));
}

/**
 * The redraw is not waited for, but it runs up to its request before this returns.
 */
function keyChanged(): void {
  clearLimit();
  drawProvider();
  void drawKeyCard();
}

/** A key is saved only once the service has accepted it, so a slip of the hand never costs the one that works. */
async function connect(button: HTMLElement): Promise<void> {
  const key = headerSafe(keyBox().value);
  if (!key) return setStatus($('qb-status'), 'Paste your key first.', 'bad');
  setBusy(button, true);
  // The pasted key is tried as it is, before anything is written to the settings.
  const verdict = keyVerdict(await usageOf(key));
  setBusy(button, false);
  if (verdict !== 'works') return setStatus($('qb-status'), REFUSALS[verdict], 'bad');
  // This must come before the update, while privKey still gives the old key. Pasting the saved key
  // again, or a first key, counts as not replaced.
  keyLog('key_stored', { replaced: privKey() !== '' && privKey() !== key }, { hadKey: true });
  door.cfg.update(cloudPatch(sharedCfg(), { ...sharedCfg().cloud, key, tier: '', keyOk: true }));
  log.info('link', 'pasted key accepted');
  keyChanged();
  // Set after keyChanged, because drawKeyCard empties the status line on its way to the request.
  setStatus($('qb-status'), 'Connected.', 'good');
}

export function removeKey(): { ok: true } {
  // hadKey is read before the key goes. forgetKey updates the settings before it returns, so only
  // the backup's work is left running.
  void forgetKey('unlink_pressed', { hadKey: privKey() !== '' });
  log.info('link', 'key removed by the player');
  keyChanged();
  return { ok: true };
}

export function wireKeyCard(): void {
  onTap($('qb-connect'), connect);
  onTap($('qb-remove'), () =>
    askConfirm({
      title: 'Remove your key?',
      msg: 'Nimbla AI stops working until you paste a key again. Your chats, memories and settings stay.',
      yes: 'Remove',
      onYes: removeKey,
    }),
  );
}
