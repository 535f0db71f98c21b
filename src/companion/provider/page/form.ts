/** The Connection form. The game never tells an address or a key, so those boxes only ever hold what was typed. */
import { OPENAI_COMPATIBLE } from '../../../ai/providers/services';
import { setHint } from '../../../chatkit/thread/composer/hints';
import { setStatus } from '../../../chrome/kit/states';
import { $, isHidden, setHidden, setText } from '../../../core/basics/dom';
import type { ProviderOption } from '../../../core/records/provider-info';
import { pickService, urlAfterPick } from '../../../screens/provider/services';
import { typedBoxes } from '../../../screens/provider/typed-boxes';
import { activePreset, ownOption } from '../info';
import { addressToSend, curKind, serviceNow, showsAddress, showsTimeout, type Typed } from './rules';

const USUAL_ADDRESS = OPENAI_COMPATIBLE.hint ?? '';

const boxes = typedBoxes();
const form = {
  picked: null as Typed['picked'],
  /** Of the saved address. */
  host: '' as string | undefined,
  /** The game does not tell it either, but one that was saved from here stays in its box. */
  timeoutS: '' as string | undefined,
};

export const boxOf = $<HTMLInputElement>;

export function emptyBoxes(...ids: string[]): void {
  for (const id of ids) boxOf(id).value = '';
}

/** Every result on the page is said in its one note line. */
export const say = (words: string, look?: 'good' | 'bad' | 'busy'): void =>
  setStatus($('pv-note'), words, look);

/** Takes these words back, unless newer ones have replaced them. */
export function unsay(words: string): void {
  if ($('pv-note').textContent === words) say('');
}

const typed = (): Typed => ({ url: boxOf('pv-url').value, picked: form.picked, saved: ownOption() });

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

export function fillForm(): void {
  const saved = ownOption();
  // A key that was typed without an address is for the saved one, and must not go to another.
  if (saved?.host !== form.host && !boxOf('pv-url').value) emptyBoxes('pv-key');
  form.host = saved?.host;
  boxes.show({
    'pv-url': '',
    'pv-key': '',
    'pv-model': saved?.model,
    'pv-timeout': form.timeoutS,
    'pv-name': activePreset()?.name,
  });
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

/** An empty text keeps what the game has saved, which may be newer than what this page shows. */
const typedIn = (id: string): string => (boxes.isTyped(id) ? boxOf(id).value : '');

export const formAsSent = () => ({
  url: addressToSend(typed()),
  key: boxOf('pv-key').value,
  model: typedIn('pv-model'),
  kind: curKind(typed()),
});

export function timeoutAsSent(): { timeoutS?: string } {
  const timeoutS = typedIn('pv-timeout').trim();
  return timeoutS && !isHidden($('pv-timeout-row')) ? { timeoutS } : {};
}

export const formTexts = boxes.texts;

/** The game has taken what the boxes held when it was sent. */
export function formSaved(sent: ReturnType<typeof formTexts>): void {
  boxes.saved(sent);
  Object.assign(form, { picked: null, timeoutS: sent['pv-timeout'] });
}

export function discard(): void {
  boxes.drop();
  Object.assign(form, { picked: null, timeoutS: '' });
}

export const dirty = (): boolean => !isHidden($('pv-own-box')) && (boxes.changed() || form.picked !== null);
