/** What the buttons of the Custom provider form do. */

import { openPicker } from '../../../chrome/dialogs/picker';
import type { PickerItem } from '../../../chrome/dialogs/picker-rows';
import { route } from '../../../chrome/screens';
import { setNote } from '../../../core/basics/dom';
import { keys } from '../../speech/keys';
import { byok, isEleven, ownService, pref, setPref, setSpeakPref } from '../../speech/prefs';
import { ownVoice } from '../../speech/speaking/routes';
import { succeeded } from '../../speech/statuses';
import { type ListAnswer, listModels, listVoices, pcall, pickNote } from '../own/lists';
import type { ListItem } from '../own/parse';
import { playSample, SAMPLE_NOTE, stopSample } from '../own/samples';
import { changeService, KEY_REFUSED, modelsUrl, serviceNamed } from '../own/service';
import {
  applyFields,
  byNote,
  changeTo,
  drawByok,
  drawListening,
  drawSpeaking,
  field,
  inTurn,
  presetName,
  typedIn,
} from './form';
import { keepPreset } from './presets';

/**
 * Does the work behind the form's buttons: choosing services, voices and models, testing the key,
 * loading lists and saving. Whatever asks the speaking service passes through readyToAsk, which
 * stores the typed fields first, so the answer is about what the form shows. Saving and changing
 * provider wait their turn in the form's queue. Choices are offered by openPicker, whose rows
 * store the pick and redraw, and results are told through byNote.
 */
const SEARCH_ABOVE = 12;
const NO_ADDRESS = 'Add your voice service address first.';

/**
 * A missing status counts as 0, which is no refusal.
 */
const isRefused = (status = 0): boolean => status === 401 || status === 403;
const counted = ({ length }: unknown[], thing: string): string =>
  `${length} ${thing}${length === 1 ? '' : 's'}`;

/** Stores the form, and says whether the service can be asked. `needsKey` are the words for a missing key, when it matters. */
async function readyToAsk(working: string, needsKey = ''): Promise<boolean> {
  byNote(working, 'busy');
  // The first trouble wins: what applyFields reports, then a missing address, then a missing key.
  // With `needsKey` empty a missing key gives empty words and passes, so an OpenAI-compatible
  // service can be asked for lists without one.
  const trouble = (await inTurn(applyFields)) || (serviceNamed() ? !keys.tts && needsKey : NO_ADDRESS);
  if (trouble) byNote(trouble, 'bad');
  return !trouble;
}

export function pickListening(): void {
  const choose = (choice: 'phone' | 'own') => () => {
    setPref(choice);
    drawListening();
  };
  // Anything but 'own' ticks the phone row, 'auto' included.
  const own = pref() === 'own';
  openPicker({
    title: 'Listening service',
    items: [
      { title: 'This phone', sub: 'Audio stays on this phone', checked: !own, onPick: choose('phone') },
      {
        title: 'OpenAI-compatible',
        sub: 'OpenAI and others that copy its /audio/transcriptions',
        checked: own,
        onPick: choose('own'),
      },
    ],
  });
}

async function useProvider(provider: 'openai' | 'eleven'): Promise<void> {
  // Picking the provider already in use must do nothing, since changeTo would leave the service
  // and drop what is typed.
  if (isEleven() === (provider === 'eleven')) return;
  // Voice and model ids mean nothing to another provider, so both are emptied; changeService keeps
  // the fields not named here.
  await changeTo(() => changeService({ provider, voice: '', model: '' }));
}

export function pickProvider(): void {
  openPicker({
    title: 'Provider',
    items: [
      {
        title: 'OpenAI-compatible',
        sub: 'OpenAI, OpenRouter and others that copy its /audio/speech',
        checked: !isEleven(),
        onPick: () => useProvider('openai'),
      },
      {
        title: 'ElevenLabs',
        sub: 'Your ElevenLabs key',
        checked: isEleven(),
        onPick: () => useProvider('eleven'),
      },
    ],
  });
}

/** Null when there is nothing to choose from, or the page has been left. */
async function listFor(what: 'voice' | 'model', list: () => Promise<ListAnswer>): Promise<ListAnswer | null> {
  const needsKey = isEleven() ? 'Save your ElevenLabs key first, then choose.' : '';
  if (!(await readyToAsk(`Getting the ${what} list...`, needsKey))) return null;
  const answer = await list();
  const found = answer.items.length > 0;
  byNote(found ? '' : `This service does not give a list of ${what}s. Type it in the box.`);
  // The request takes time, and a picker opened after the player has left would cover another
  // screen.
  return found && route.screen === 'voiceprov' ? answer : null;
}

const choice = (what: 'voice' | 'model', { id, name, sub }: ListItem): PickerItem => ({
  title: name,
  sub: sub || id,
  checked: id === ownService()[what],
  onPick() {
    changeService({ [what]: id });
    // The box is set before the redraw because drawStyleRow judges the model by the box first.
    // applyFields reads the boxes too, so an old id left here would be stored again at the next
    // save.
    field(`vp-${what}`).value = id;
    drawSpeaking();
  },
});

export async function openVoices(): Promise<void> {
  const answer = await listFor('voice', listVoices);
  if (!answer) return;
  const note = `${pickNote(answer)} ${SAMPLE_NOTE}`.trim();
  const say = (words: string) => setNote('pk-note', words || note);
  // With 12 voices there is no search box, with 13 there is. Closing the picker also stops a
  // sample that is still playing.
  openPicker({
    title: 'Voices',
    search: answer.items.length > SEARCH_ABOVE,
    items: answer.items.map((item) => ({
      ...choice('voice', item),
      onPlay: (button: HTMLElement) => playSample(item, say, button),
    })),
    note: () => note,
    onClose: stopSample,
  });
}

export async function openModels(): Promise<void> {
  const answer = await listFor('model', listModels);
  if (!answer) return;
  const { items, from, status } = answer;
  // A refused request can still come with items, which are then not 'live'. The words tell a key
  // without permission from a list that is simply the usual one.
  const usual = isRefused(status)
    ? 'ElevenLabs would not share its model list with this key (a key can be limited to some permissions), so these are the usual models.'
    : 'These are the usual models for this service.';
  if (from !== 'live') byNote(`${usual} You can also type one.`);
  openPicker({
    title: 'Models',
    search: items.length > SEARCH_ABOVE,
    items: items.map((item) => choice('model', item)),
  });
}

export async function loadLists(): Promise<void> {
  if (!(await readyToAsk('Loading...'))) return;
  const [voices, models] = await Promise.all([listVoices(), listModels()]);
  if (voices.items.length + models.items.length === 0)
    return byNote('This service does not give lists. Type the model and the voice in their boxes.');
  // One voice and 20 models read "1 voice and 20 models"; zero takes the plural.
  const found = `${counted(voices.items, 'voice')} and ${counted(models.items, 'model')}`;
  const whose = voices.from === 'live' ? '' : ' (the usual ones for this service)';
  byNote(`Found ${found}${whose}. Tap Choose to pick.`, 'good');
}

/**
 * Goes from the particular to the general: 401 and 403 blame the key, 404 the missing list, and
 * any other status above 0, such as 500, is quoted. What is left means that no answer came.
 */
function testFailure(status: number): string {
  if (isRefused(status)) return KEY_REFUSED;
  if (status === 404)
    return 'Your service answered, but has no list to check the key with. A voice sample will tell.';
  return status > 0 ? `Your service answered with an error (${status}).` : 'Could not reach your service.';
}

/** It asks for a list, which costs nothing. */
export async function testConnection(): Promise<void> {
  // Here a missing key is trouble for both providers, unlike with the lists, because the key is
  // what is being tested.
  if (!(await readyToAsk('Testing...', 'Add your API key first.'))) return;
  // Only the status counts; the list itself is ignored.
  const { status } = await pcall(isEleven() ? { kind: 'eleven' } : { kind: 'openai', url: modelsUrl() });
  if (succeeded(status)) byNote('Connected. Your key was accepted.', 'good');
  else byNote(testFailure(status), 'bad');
}

async function saveNow(): Promise<void> {
  // Called without inTurn because saveService already holds the turn. A nested inTurn would wait
  // for this very save, and neither would end.
  const trouble = await applyFields();
  if (trouble) return byNote(trouble, 'bad');
  // Read after applyFields, which redraws the form when the host changes and so takes the old
  // preset's name out of the box.
  const name = typedIn('vp-name');
  // Until there is a service to keep under it, the name stays in its box.
  if (serviceNamed()) presetName.saved();
  await keepPreset(name);
  // Saving also switches speaking to this service, while the listening choice stays as it was.
  setSpeakPref('own');
  drawByok();
  // Each part needs all its conditions: listening the choice, an address and a key; speaking a
  // voice, a service and a key. Failed parts are filtered out, so the note names one, or
  // "listening and speaking".
  const inPlace = [
    pref() === 'own' && byok().stt?.url && keys.stt && 'listening',
    ownVoice() && serviceNamed() && keys.tts && 'speaking',
  ].filter(Boolean);
  if (inPlace.length === 0) byNote('Saved. Add an address, a key and a voice to use it.');
  else byNote(`Saved. Calls use your ${inPlace.join(' and ')} service.`, 'good');
}

export const saveService = (): Promise<void> => inTurn(saveNow);
