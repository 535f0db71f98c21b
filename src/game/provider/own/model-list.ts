/*
 * Fetches the list of models for the connection in the form and offers it for choosing. There are
 * two ways in: chooseModel opens a list that is already held and asks only when there is none,
 * while loadModels asks each time. Both refuse a bad or empty address first, then go through
 * askForList, which drops an answer that comes too late. The list lives in `form.aiModels`, where
 * null means that none is held, and `form.aiModelsSuggested` decides how it is described.
 */
import { WHY_NO_URL } from '../../../ai/failures/words';
import { host } from '../../../ai/providers/providers';
import { listModels, modelsRequest } from '../../../ai/setup/models';
import { route } from '../../../chrome/screens';
import { fresh } from '../../../core/async';
import { $, setText } from '../../../core/basics/dom';
import { log } from '../../../core/log';
import { modelCount, pickInto, pickModel, withCurrent } from '../../../screens/provider/models';
import { boxOf, form, formCfg, refuseAddress, say, sayOfModels, setModels, typed } from './form';

const formHost = (): string => host(formCfg().url);
const noModels = (): string => `Connected, but ${formHost()} lists no models. Type the model name above.`;

function openModelPicker(): void {
  if (!form.aiModels) return;
  const current = typed('set-model');
  // The list is stored back with the name from the box worked in, so the next opening starts from
  // it.
  form.aiModels = withCurrent(form.aiModels, current);
  pickModel({
    title: 'Models',
    models: form.aiModels,
    current,
    note: (total) =>
      form.aiModelsSuggested
        ? `${modelCount(total)} suggested for ${formHost()}. It gives no list for an API key: type any other name.`
        : `${modelCount(total)} from ${formHost()}.`,
    onPick: pickInto(boxOf('set-model'), say),
  });
}

/** Null when the player has gone on to another provider or screen meanwhile: the list is no longer theirs. */
async function askForList() {
  // This has to be made before the request, because it marks the address and screen that the
  // request is for.
  const stillAsked = fresh(() => [formCfg().url, route.screen]);
  const list = await listModels(formCfg());
  if (!stillAsked()) return null;
  // Set only for an answer that still counts, and before the callers open the picker or write the
  // note, since both read it.
  form.aiModelsSuggested = Boolean(list.suggested);
  const { status, models, error } = list;
  return { ...list, logged: { host: formHost(), status, models: models.length, error } };
}

/** The Choose button beside the Model box. */
export async function chooseModel(): Promise<void> {
  // A held list opens without a request. Choosing another service or filling the form sets it to
  // null, so the next tap asks again.
  if (form.aiModels) return openModelPicker();
  if (refuseAddress()) return;
  if (!formCfg().url) return say(WHY_NO_URL, 'bad');
  say('Loading models...', 'busy');
  const list = await askForList();
  // Nobody waits for this answer any more, so only the busy line is cleared.
  if (!list) return say('');
  const outcome = list.ok ? 'loaded' : 'failed';
  log.info('settings', `model list ${list.suggested ? 'suggested' : outcome}`, list.logged);
  if (!list.ok) return say(list.error ?? '', 'bad');
  say('');
  // An empty list is kept as null, so another tap asks again. setModels(null) also clears the
  // note, which is why the "lists no models" note is written after it.
  setModels(list.models.length > 0 ? list.models : null);
  if (form.aiModels) openModelPicker();
  else sayOfModels(noModels());
}

/** The only model goes into the box, unless a name was typed there since `before`. */
function showLoaded(models: string[], before: string): void {
  // Two names are enough to tell the cases apart: [] leaves `only` undefined, ['a'] leaves just
  // `second` undefined, and ['a', 'b'] sets both and goes on to the picker.
  const [only, second] = models;
  setModels(models);
  if (form.aiModelsSuggested) {
    sayOfModels(
      `Connected. ${formHost()} gives no model list for an API key, so these are suggestions: tap Choose next to Model, or type any other name.`,
    );
  } else if (only === undefined) return sayOfModels(noModels());
  else if (second === undefined) {
    const found = `Connected. ${formHost()} has one model: ${only}.`;
    // `before` was read ahead of the request, so a difference means that the player typed a name
    // while waiting. That name stays.
    if (typed('set-model') !== before) return sayOfModels(found);
    boxOf('set-model').value = only;
    return sayOfModels(`${found} Tap Save to use it.`);
  } else
    sayOfModels(`Connected. ${models.length} models: tap Choose next to Model to pick one, or type one.`);
  openModelPicker();
}

export async function loadModels(): Promise<void> {
  if (refuseAddress()) return;
  if (!formCfg().url) return say(WHY_NO_URL, 'bad');
  const model = typed('set-model');
  setText($('ai-connect'), 'Connecting...');
  say('');
  const list = await askForList();
  // The label goes back before the check for a dropped answer, or the button would be left at
  // "Connecting...".
  setText($('ai-connect'), 'Load models');
  if (!list) return;
  log.info('settings', `model list ${list.ok ? 'loaded' : 'failed'}`, {
    ...list.logged,
    url: modelsRequest(formCfg()).url,
  });
  if (list.ok) return showLoaded(list.models, model);
  // A list from an earlier connection must not stay on offer after this one has failed.
  setModels(null);
  say(list.error ?? '', 'bad');
}
