/** The Connection form. Its address and key boxes only ever hold what the player typed. */
import { OPENAI_COMPATIBLE } from '../../../ai/providers/services';
import { setHint } from '../../../chatkit/thread/composer/hints';
import { setStatus } from '../../../chrome/kit/states';
import { $, isHidden, setHidden, setText } from '../../../core/basics/dom';
import type { ProviderOption } from '../../../core/records/provider-info';
import { pickService, urlAfterPick } from '../../../screens/provider/services';
import { activePreset, customOption } from '../info';
import { addressToSend, curKind, serviceNow, showsAddress, showsTimeout, type Typed } from './rules';

const BOXES = ['pv-url', 'pv-key', 'pv-model', 'pv-name', 'pv-timeout'];
const USUAL_ADDRESS = OPENAI_COMPATIBLE.hint ?? '';

const form = {
  picked: null as Typed['picked'],
  /** The form as it was last read. While this is empty, leaving never asks. */
  base: '',
};

export const boxOf = $<HTMLInputElement>;

export function emptyBoxes(...ids: string[]): void {
  for (const id of ids) boxOf(id).value = '';
}

/** Every result on the page is said in its one note line. */
export const say = (words: string, look?: 'good' | 'bad' | 'busy'): void =>
  setStatus($('pv-note'), words, look);

const typed = (): Typed => ({ url: boxOf('pv-url').value, picked: form.picked, saved: customOption() });

/** What an empty address box and an empty key box stand for. */
export function hintSaved(url: string, key: string, saved: ProviderOption | undefined, usual: string): void {
  setHint(boxOf(url), saved?.host ? `${saved.host} (saved; type to replace)` : usual);
  setHint(boxOf(key), saved?.keySet ? 'Saved (type to replace)' : 'sk-...');
}

export const drawTimeoutRow = (): void => setHidden($('pv-timeout-row'), !showsTimeout(typed()));

function drawKind(): void {
  setText($('pv-kind-value'), serviceNow(typed()).name);
  setHidden($('pv-url-row'), !showsAddress(typed()));
  drawTimeoutRow();
}

/** A box that the player is typing in is left alone. */
export function fillForm(): void {
  const [name, model, saved] = [boxOf('pv-name'), boxOf('pv-model'), customOption()];
  if (name !== document.activeElement && !name.value) name.value = activePreset()?.name ?? '';
  if (model !== document.activeElement && saved) model.value = saved.model ?? '';
  hintSaved('pv-url', 'pv-key', saved, USUAL_ADDRESS);
  drawKind();
}

export function openKinds(): void {
  pickService(serviceNow(typed()), (service) => {
    form.picked = service;
    boxOf('pv-url').value = urlAfterPick(service, boxOf('pv-url').value);
    setHint(boxOf('pv-url'), service.hint ?? service.url ?? USUAL_ADDRESS);
    drawKind();
  });
}

/** The game has taken what was typed, or it was typed for another provider. */
export function clearForm(): void {
  emptyBoxes('pv-url', 'pv-key', 'pv-name');
  form.picked = null;
}

export const formAsSent = () => ({
  url: addressToSend(typed()),
  key: boxOf('pv-key').value,
  model: boxOf('pv-model').value,
  kind: curKind(typed()),
});

export function timeoutAsSent(): { timeoutS?: string } {
  const timeoutS = boxOf('pv-timeout').value.trim();
  return timeoutS && !isHidden($('pv-timeout-row')) ? { timeoutS } : {};
}

const fingerprint = (): string => JSON.stringify([...BOXES.map((id) => boxOf(id).value), form.picked?.id]);

export function markClean(): void {
  form.base = fingerprint();
}

export function discard(): void {
  form.base = '';
}

export const dirty = (): boolean =>
  form.base !== '' && !isHidden($('pv-own-box')) && fingerprint() !== form.base;
