/** The Connection form. It keeps what is typed until that is saved or refused, and saves nothing itself. */
import { isCloud, kindForUrl, kindOf } from '../../../ai/providers/providers';
import { setStatus } from '../../../chrome/kit/states';
import { $ } from '../../../core/basics/dom';
import type { Connection, WireKind } from '../../../core/records/settings-record';
import { sharedCfg } from '../../../core/settings';
import { addressNow, kindNow } from '../../../screens/provider/connection';
import { connectionForm } from '../../../screens/provider/connection-form';
import { tidyUrl } from '../../../screens/provider/services';
import { BAD_ADDRESS, isBadAddress, losesEncryption, timeoutTyped } from '../rules';

export const form = {
  /** For an address that does not decide by itself. */
  kind: 'openai' as WireKind,
  /** The preset that Save replaces. */
  editing: '',
  aiModels: null as string[] | null,
  /** They are our own suggestions: the provider gives no list. */
  aiModelsSuggested: false,
};

const boxes = connectionForm(
  { kind: 'ai-kind-value', url: 'set-url', urlRow: 'set-url-row', key: 'set-key', timeout: 'ai-timeout-row' },
  () => ({ type: form.kind }),
);

export const { drawTimeoutRow, drop: dropTyped } = boxes;

export const boxOf = (id: string): HTMLInputElement => $<HTMLInputElement>(id);
export const typed = (id: string): string => boxOf(id).value.trim();

/** The two lines under the page, one at a time. They are the form's, which is hidden while Nimbla AI is in use. */
function sayIn(line: 'set-status' | 'ai-models-note', words: string, look?: 'good' | 'bad' | 'busy'): void {
  for (const id of ['set-status', 'ai-models-note'])
    setStatus($(id), id === line && !isCloud(sharedCfg()) ? words : '', look);
}

export const say = (words: string, look?: 'good' | 'bad' | 'busy'): void => sayIn('set-status', words, look);
export const sayOfModels = (words: string): void => sayIn('ai-models-note', words);

/** The key box shows the saved key until another is typed. */
const keyFor = (url: string): string =>
  !boxes.isTyped('set-key') && losesEncryption(boxes.stored('set-url'), url) ? '' : typed('set-key');

/** The connection as the form stands, exactly as real chats would use it. */
export function formCfg(): Required<Connection> {
  const url = tidyUrl(addressNow(boxes.typed()));
  return {
    url,
    key: keyFor(url),
    model: typed('set-model'),
    kind: kindOf({ url, kind: kindNow(boxes.typed()) }),
    timeoutS: timeoutTyped(typed('set-timeout')),
  };
}

/** True when what was typed cannot be an address. The form then says so. */
export function refuseAddress(): boolean {
  const refused = isBadAddress(formCfg().url);
  if (refused) say(BAD_ADDRESS.error, 'bad');
  return refused;
}

export function setModels(models: string[] | null): void {
  form.aiModels = models;
  if (!models) setStatus($('ai-models-note'), '');
}

export const openKindPicker = (): void => boxes.openServices(() => setModels(null));

/** What a known address speaks says nothing of the next one that is typed. */
const kindKept = ({ url, kind }: Connection): WireKind =>
  kindForUrl(url) ? 'openai' : kindOf({ url, kind });

export const formChanged = (): boolean =>
  boxes.changed() || kindKept({ url: typed('set-url'), kind: kindNow(boxes.typed()) }) !== form.kind;

/** What the form holds has just been stored, as this connection and under that name. */
export function formSaved({ url, key, kind }: Required<Connection>, name: string): void {
  boxOf('set-url').value = url;
  boxOf('set-key').value = key;
  boxOf('set-name').value = name;
  boxes.saved();
  Object.assign(form, { kind: kindKept({ url, kind }), editing: name || form.editing });
}

/** Shows a connection under a preset's name, as saved, wherever nothing else has been typed or picked. */
export function fillForm({ url, key, model, kind, timeoutS }: Connection, name: string): void {
  if (!formChanged()) dropTyped();
  Object.assign(form, { kind: kindKept({ url, kind }), editing: name });
  boxes.show({
    'set-url': url,
    'set-key': key,
    'set-model': model,
    'set-timeout': timeoutS ? String(timeoutS) : '',
    'set-name': name,
  });
  setModels(null);
}
