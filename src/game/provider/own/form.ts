/** The Connection form. It keeps what is typed until it is loaded again, and saves nothing itself. */
import { host, isLocalHost, kindOf, serviceFor } from '../../../ai/providers/providers';
import { SERVICES, type Service } from '../../../ai/providers/services';
import { setHint } from '../../../chatkit/thread/composer/hints';
import { setLastStatus, setStatus } from '../../../chrome/kit/states';
import { $, setHidden, setText } from '../../../core/basics/dom';
import type { Connection, WireKind } from '../../../core/records/settings-record';
import { pickService, serviceAt, tidyUrl, urlAfterPick } from '../../../screens/provider/services';
import { timeoutTyped } from '../rules';

export const form = {
  aiKind: 'openai' as WireKind,
  /** The row picked in the Provider list. Only the two without an address of their own need it. */
  aiService: null as Service | null,
  /** The preset that the form was loaded from, or last saved as. */
  editing: '',
  aiModels: null as string[] | null,
  /** They are our own suggestions: the provider gives no list. */
  aiModelsSuggested: false,
  /** The form as it was last loaded or saved. While this is empty, leaving never asks. */
  aiBase: '',
};

export const boxOf = (id: string): HTMLInputElement => $<HTMLInputElement>(id);
export const typed = (id: string): string => boxOf(id).value.trim();

export const say = (words: string, look?: 'good' | 'bad' | 'busy'): void =>
  setLastStatus($('set-status'), words, look);

const addressOfKind = (): string => SERVICES.find(({ kind, url }) => kind === form.aiKind && url)?.url ?? '';

/** The connection as the form stands, exactly as real chats would use it. */
export function formCfg(): Required<Connection> {
  const url = tidyUrl(typed('set-url')) || (form.aiKind === 'openai' ? '' : addressOfKind());
  return {
    url,
    key: typed('set-key'),
    model: typed('set-model'),
    kind: kindOf({ url, kind: form.aiKind }),
    timeoutS: timeoutTyped(typed('set-timeout')),
  };
}

function serviceNow(): Service {
  const byAddress = serviceFor({ url: typed('set-url'), kind: form.aiKind });
  return !byAddress.url && form.aiService && !form.aiService.url ? form.aiService : byAddress;
}

export const drawTimeoutRow = (): void =>
  setHidden($('ai-timeout-row'), !serviceNow().local && !isLocalHost(host(formCfg().url)));

function drawKind(): void {
  const service = serviceNow();
  const url = typed('set-url');
  setText($('ai-kind-value'), service.name);
  setHint(boxOf('set-url'), service.hint ?? service.url ?? addressOfKind());
  setHidden($('set-url-row'), url ? serviceAt(url)?.group === 'official' : form.aiKind !== 'openai');
  drawTimeoutRow();
}

export function setModels(models: string[] | null): void {
  form.aiModels = models;
  if (!models) setStatus($('ai-models-note'), '');
}

export function openKindPicker(): void {
  pickService(serviceNow(), (service) => {
    Object.assign(form, { aiKind: service.kind, aiService: service });
    boxOf('set-url').value = urlAfterPick(service, boxOf('set-url').value);
    setModels(null);
    drawKind();
  });
}

const formValues = (): string => JSON.stringify([{ ...formCfg(), kind: form.aiKind }, typed('set-name')]);

export function aiMark(): void {
  form.aiBase = formValues();
}

export const formChanged = (): boolean => form.aiBase !== '' && form.aiBase !== formValues();

/** Shows a connection under a preset's name, as saved. */
export function fillForm({ url, key, model, kind, timeoutS }: Connection, name: string): void {
  boxOf('set-url').value = url ?? '';
  boxOf('set-key').value = key ?? '';
  boxOf('set-model').value = model ?? '';
  boxOf('set-timeout').value = timeoutS ? String(timeoutS) : '';
  boxOf('set-name').value = name;
  Object.assign(form, { aiKind: kindOf({ url, kind }), aiService: null, editing: name });
  drawKind();
  setModels(null);
  aiMark();
}
