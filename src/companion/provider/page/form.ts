/** The Connection form. The game never tells an address or a key, so those boxes only ever hold what was typed. */
import { OPENAI_COMPATIBLE } from '../../../ai/providers/services';
import { setHint } from '../../../chatkit/thread/composer/hints';
import { setStatus } from '../../../chrome/kit/states';
import { $, isHidden } from '../../../core/basics/dom';
import type { ProviderOption } from '../../../core/records/provider-info';
import { addressNow, kindNow } from '../../../screens/provider/connection';
import { connectionForm } from '../../../screens/provider/connection-form';
import { activePreset, ownOption } from '../info';

const boxes = connectionForm(
  { kind: 'pv-kind-value', url: 'pv-url', urlRow: 'pv-url-row', key: 'pv-key', timeout: 'pv-timeout-row' },
  ownOption,
);
/** The game does not tell it either, but one that was saved from here stays in its box. */
let savedTimeout: string | undefined;

export const { drawTimeoutRow, openServices, texts: formTexts } = boxes;

export const boxOf = $<HTMLInputElement>;

/** Every result on the page is said in its one note line. */
export const say = (words: string, look?: 'good' | 'bad' | 'busy'): void =>
  setStatus($('pv-note'), words, look);

/** Takes these words back, unless newer ones have replaced them. */
export function unsay(words: string): void {
  if ($('pv-note').textContent === words) say('');
}

/** What an empty address box and an empty key box stand for. */
export function hintSaved(url: string, key: string, saved: ProviderOption | undefined, usual = ''): void {
  setHint(boxOf(url), saved?.host ? `${saved.host} (saved; type to replace)` : usual);
  setHint(boxOf(key), saved?.keySet ? 'Saved (type to replace)' : 'sk-...');
}

export function fillForm(): void {
  const saved = ownOption();
  boxes.show({
    'pv-url': '',
    'pv-key': '',
    'pv-model': saved?.model,
    'pv-timeout': savedTimeout,
    'pv-name': activePreset()?.name,
  });
  hintSaved('pv-url', 'pv-key', saved, OPENAI_COMPATIBLE.hint);
}

/** An empty text keeps what the game has saved, which may be newer than what this page shows. */
const typedIn = (id: string): string => (boxes.isTyped(id) ? boxOf(id).value : '');

export const formAsSent = () => ({
  url: addressNow(boxes.typed()),
  key: boxOf('pv-key').value,
  model: typedIn('pv-model'),
  kind: kindNow(boxes.typed()),
});

export function timeoutAsSent(): { timeoutS?: string } {
  const timeoutS = typedIn('pv-timeout').trim();
  return timeoutS && !isHidden($('pv-timeout-row')) ? { timeoutS } : {};
}

/** The game has taken what the boxes held when it was sent. */
export function formSaved(sent: ReturnType<typeof formTexts>): void {
  boxes.saved(sent);
  savedTimeout = sent['pv-timeout'];
}

export function discard(): void {
  boxes.drop();
  savedTimeout = '';
}

export const dirty = (): boolean =>
  !isHidden($('pv-own-box')) && (boxes.changed() || boxes.typed().picked !== null);
