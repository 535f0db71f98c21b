/** The Connection form. It keeps what is typed until that is saved or refused, and saves nothing itself. */
import { host, isCloud, isLocalHost, kindOf, serviceFor } from '../../../ai/providers/providers';
import { SERVICES, type Service } from '../../../ai/providers/services';
import { setHint } from '../../../chatkit/thread/composer/hints';
import { setStatus } from '../../../chrome/kit/states';
import { $, setHidden, setText } from '../../../core/basics/dom';
import type { Connection, WireKind } from '../../../core/records/settings-record';
import { sharedCfg } from '../../../core/settings';
import { pickService, serviceAt, tidyUrl, urlAfterPick } from '../../../screens/provider/services';
import { typedBoxes } from '../../../screens/provider/typed-boxes';
import { BAD_ADDRESS, isBadAddress, losesEncryption, timeoutTyped } from '../rules';

const boxes = typedBoxes();

export const form = {
  /** As it is saved. */
  kind: 'openai' as WireKind,
  /** The row picked in the Provider list, and not yet saved. */
  picked: null as Service | null,
  /** The preset that Save replaces. */
  editing: '',
  aiModels: null as string[] | null,
  /** They are our own suggestions: the provider gives no list. */
  aiModelsSuggested: false,
};

export const boxOf = (id: string): HTMLInputElement => $<HTMLInputElement>(id);
export const typed = (id: string): string => boxOf(id).value.trim();

/** The two lines under the page, one at a time. They are the form's, which is hidden while Nimbla AI is in use. */
function sayIn(line: 'set-status' | 'ai-models-note', words: string, look?: 'good' | 'bad' | 'busy'): void {
  for (const id of ['set-status', 'ai-models-note'])
    setStatus($(id), id === line && !isCloud(sharedCfg()) ? words : '', look);
}

export const say = (words: string, look?: 'good' | 'bad' | 'busy'): void => sayIn('set-status', words, look);
export const sayOfModels = (words: string): void => sayIn('ai-models-note', words);

const kindNow = (): WireKind => form.picked?.kind ?? form.kind;

const addressOfKind = (): string => SERVICES.find(({ kind, url }) => kind === kindNow() && url)?.url ?? '';

/** The key box shows the saved key until another is typed. */
const keyFor = (url: string): string =>
  !boxes.isTyped('set-key') && losesEncryption(boxes.stored('set-url'), url) ? '' : typed('set-key');

/** The connection as the form stands, exactly as real chats would use it. */
export function formCfg(): Required<Connection> {
  const url = tidyUrl(typed('set-url')) || (kindNow() === 'openai' ? '' : addressOfKind());
  return {
    url,
    key: keyFor(url),
    model: typed('set-model'),
    kind: kindOf({ url, kind: kindNow() }),
    timeoutS: timeoutTyped(typed('set-timeout')),
  };
}

/** True when what was typed cannot be an address. The form then says so. */
export function refuseAddress(): boolean {
  const refused = isBadAddress(formCfg().url);
  if (refused) say(BAD_ADDRESS.error, 'bad');
  return refused;
}

function serviceNow(): Service {
  const byAddress = serviceFor({ url: typed('set-url'), kind: kindNow() });
  return !byAddress.url && form.picked && !form.picked.url ? form.picked : byAddress;
}

export const drawTimeoutRow = (): void =>
  setHidden($('ai-timeout-row'), !serviceNow().local && !isLocalHost(host(formCfg().url)));

function drawKind(): void {
  const service = serviceNow();
  const url = typed('set-url');
  setText($('ai-kind-value'), service.name);
  setHint(boxOf('set-url'), service.hint ?? service.url ?? addressOfKind());
  setHidden($('set-url-row'), url ? serviceAt(url)?.group === 'official' : kindNow() !== 'openai');
  drawTimeoutRow();
}

export function setModels(models: string[] | null): void {
  form.aiModels = models;
  if (!models) setStatus($('ai-models-note'), '');
}

export function openKindPicker(): void {
  pickService(serviceNow(), (service) => {
    form.picked = service;
    boxOf('set-url').value = urlAfterPick(service, boxOf('set-url').value);
    setModels(null);
    drawKind();
  });
}

export const formChanged = (): boolean => boxes.changed() || kindNow() !== form.kind;

export function dropTyped(): void {
  boxes.drop();
  form.picked = null;
}

/** What the form holds has just been stored, as this connection and under that name. */
export function formSaved({ url, key }: Required<Connection>, name: string): void {
  boxOf('set-url').value = url;
  boxOf('set-key').value = key;
  boxOf('set-name').value = name;
  boxes.saved();
  Object.assign(form, { kind: kindNow(), picked: null, editing: name || form.editing });
}

/** Shows a connection under a preset's name, as saved, wherever nothing else has been typed or picked. */
export function fillForm({ url, key, model, kind, timeoutS }: Connection, name: string): void {
  if (!formChanged()) form.picked = null;
  // A key that was typed without an address is for the saved one, and must not go to another.
  const elsewhere = !boxes.isTyped('set-url') && host(boxes.stored('set-url')) !== host(url);
  if (elsewhere) boxOf('set-key').value = boxes.stored('set-key') ?? '';
  boxes.show({
    'set-url': url,
    'set-key': key,
    'set-model': model,
    'set-timeout': timeoutS ? String(timeoutS) : '',
    'set-name': name,
  });
  Object.assign(form, { kind: kindOf({ url, kind }), editing: name });
  drawKind();
  setModels(null);
}
