/** The form of Custom provider. It keeps what is typed until that is stored; a key is never read back. */

import { headerSafe } from '../../../ai/providers/providers';
import { setHint } from '../../../chatkit/thread/composer/hints';
import { askConfirm } from '../../../chrome/dialogs/confirm';
import { setStatus } from '../../../chrome/kit/states';
import { drawSwitch } from '../../../chrome/kit/switch';
import { $, setHidden, setText } from '../../../core/basics/dom';
import { drawPresetCard, type ShownPreset } from '../../../screens/provider/preset-card';
import { typedBoxes } from '../../../screens/provider/typed-boxes';
import { speech } from '../../native';
import { keys, refreshKey } from '../../speech/keys';
import {
  byok,
  hostOf,
  isEleven,
  ownService,
  pref,
  serviceId,
  setByok,
  setSpeakPref,
} from '../../speech/prefs';
import { styleOn } from '../../speech/speaking/style';
import { voiceState } from '../../speech/state';
import { refreshStyle } from '../own/lists';
import { changeService, hostWords, NEEDS_APP, providerName, voiceHint } from '../own/service';
import {
  clearSlot,
  copyKey,
  emptySlot,
  leaveService,
  presetInUse,
  type VoicePreset,
  vpDelete,
  vpList,
  vpUse,
} from './presets';

/**
 * Shows the stored listening and speaking services in the form and writes the form back. Separate
 * sets of boxes track the typed text for listening, speaking and the preset name. The draw
 * functions fill them from the store; applyFields reads them, stores addresses, models and voice,
 * and hands typed keys to the vault. Hints and remove buttons follow `keys`, so a change of key is
 * followed by refreshKey and then a redraw.
 */
const KEY_SAVED = 'Saved (type to replace)';
const OPENAI_KEY = 'sk-...';
const KEY_FAILED = 'The key could not be saved on this phone.';
const NO_TAGS = 'does not use style tags. Eleven v4 and v3 do.';

const listening = typedBoxes();
const speaking = typedBoxes();
export const presetName = typedBoxes();

export const field = (id: string) => $<HTMLInputElement>(id);
export const typedIn = (id: string): string => field(id).value.trim();

export const byNote = (words: string, tone?: 'good' | 'bad' | 'busy'): void =>
  setStatus($('vp-note'), words, tone);

/**
 * The box comes before the store, so the style row follows the typing before anything is saved.
 */
const modelNow = (): string => typedIn('vp-model') || ownService().model || '';
/**
 * Unset counts as on: only a stored false turns the tags off, and a model that takes none shows
 * off whatever is stored.
 */
const tagsOn = (): boolean => styleOn(modelNow()) && ownService().styleTags !== false;

export function drawStyleRow(): void {
  const takesTags = styleOn(modelNow());
  const without = `${modelNow() ? 'This model' : 'The default model'} ${NO_TAGS}`;
  setHidden($('vp-style'), !isEleven());
  $('vp-style').classList.toggle('dim', !takesTags);
  drawSwitch($('vp-style'), tagsOn());
  setText(
    $('vp-style-sub'),
    takesTags ? 'Colours the voice with how the Zoi feels in each sentence.' : without,
  );
}

export function flipStyleTags(): void {
  // A dimmed row can still be tapped; the tap gets an explanation and stores nothing.
  if (!styleOn(modelNow())) return byNote(`This model ${NO_TAGS}`);
  byNote('');
  changeService({ styleTags: !tagsOn() });
  drawStyleRow();
}

/**
 * The tail of the queue. It starts settled, so the first change has nothing to wait for.
 */
let latest: Promise<unknown> = Promise.resolve();

/** Whatever changes the service and its key waits for the change before it, or the two would mix. */
export function inTurn<Result>(change: () => Promise<Result>): Promise<Result> {
  const done = latest.then(change);
  // The queue keeps a copy that swallows failure, so one failed change does not block those behind
  // it. The caller still gets the rejection through `done`.
  latest = done.catch(() => {});
  return done;
}

/** Puts another speaking service in place of the stored one, with the key of that preset or with none. */
export const changeTo = (store: () => void, preset?: VoicePreset): Promise<void> =>
  inTurn(async () => {
    try {
      // Runs before store(), while ownService() still describes the service being left. A failure
      // ends the change here, before the new service is written.
      await leaveService();
    } catch {
      return byNote(KEY_FAILED, 'bad');
    }
    store();
    // What was typed, a key above all, was for the service before.
    speaking.drop();
    presetName.drop();
    // Drawn now so that the new service shows at once, and again after refreshKey, when the key
    // hint and remove button can be right.
    drawSpeaking();
    if (preset) await copyKey(preset.id, 'tts');
    await refreshKey();
    drawSpeaking();
    byNote(preset ? `Now using ${preset.name}.` : '', 'good');
  });

export function removeKey(slot: 'stt' | 'tts'): void {
  const remove = async () => {
    // It would bring the key back.
    const preset = slot === 'tts' && presetInUse();
    await clearSlot(slot);
    if (preset) await clearSlot(preset.id);
    await refreshKey();
    drawByok();
    // Judged by the refreshed keys: one that is still there means that the removal did not work.
    if (keys[slot]) byNote('The key could not be removed from this phone.', 'bad');
    else byNote('The key was removed from this phone.');
  };
  askConfirm({
    title: 'Remove this key?',
    msg: 'Calls cannot use this service until you type its key again.',
    yes: 'Remove',
    // Joins the queue at Yes, not when the question opens, so an open dialog holds up no other
    // change and `remove` looks up the preset in use at that later moment.
    onYes: () => inTurn(remove),
  });
}

async function usePreset(preset: VoicePreset): Promise<void> {
  setSpeakPref('own');
  voiceState.ttsDown = false;
  await changeTo(() => vpUse(preset), preset);
}

const shownPresets = (): ShownPreset[] =>
  vpList().map((preset) => ({
    name: preset.name,
    host: hostWords(preset),
    model: preset.voice,
    removes:
      "This removes the saved preset (its address, key, model and voice). The voice service you're using now stays as it is.",
    active: preset.id === presetInUse()?.id,
    use: () => void usePreset(preset),
    remove() {
      vpDelete(preset);
      drawSpeaking();
    },
  }));

export function drawListening(): void {
  const { stt = {} } = byok();
  // The key box is filled with nothing on purpose; the hint alone tells that a key is saved.
  listening.show({ 'vp-stt-url': stt.url, 'vp-stt-key': '', 'vp-stt-model': stt.model });
  setHint(field('vp-stt-key'), keys.stt ? KEY_SAVED : OPENAI_KEY);
  setHidden($('vp-stt-key-remove'), !keys.stt);
  setText($('vp-listen-value'), pref() === 'own' ? 'OpenAI-compatible' : 'This phone');
  for (const row of $('vp-listen-card').querySelectorAll('.field-row')) setHidden(row, pref() !== 'own');
}

export function drawSpeaking(): void {
  const [{ url, model, voice }, eleven] = [ownService(), isEleven()];
  speaking.show({ 'vp-url': url, 'vp-key': '', 'vp-model': model, 'vp-voice': voice });
  presetName.show({ 'vp-name': presetInUse()?.name });
  setHint(field('vp-key'), keys.tts ? KEY_SAVED : eleven ? 'ElevenLabs API key' : OPENAI_KEY);
  setHidden($('vp-key-remove'), !keys.tts);
  setHint(field('vp-model'), eleven ? 'eleven_flash_v2_5' : 'tts-1');
  setHint(field('vp-voice'), voiceHint());
  setText($('vp-provider-value'), providerName());
  setHidden($('vp-url-row'), eleven);
  drawStyleRow();
  // The row is already drawn from what is known; refreshStyle may change the answer, so it is
  // drawn again without holding up the form.
  if (eleven) void refreshStyle().then(drawStyleRow);
  drawPresetCard($('vp-presets-title'), $('vp-presets'), shownPresets);
}

export function drawByok(): void {
  drawListening();
  drawSpeaking();
}

/** A key belongs to the host that it was saved for. One that came before any address waits for the first. */
const isLeft = (host: string, next: string): boolean => host !== '' && host !== next;

/** Stores what is typed, the keys in the vault. Gives the words of what went wrong. */
export async function applyFields(): Promise<string> {
  // Without the native vault nothing is stored, not even the addresses.
  const vault = speech('keySet');
  if (!vault) return NEEDS_APP;
  const eleven = isEleven();
  // Taken before the first wait. The saved() calls at the end get these texts, so they do not
  // vouch for anything typed in the meantime.
  const [forListening, forSpeaking] = [listening.texts(), speaking.texts()];
  const stt = { url: typedIn('vp-stt-url'), model: typedIn('vp-stt-model') };
  const tts = { url: typedIn('vp-url'), model: typedIn('vp-model'), voice: typedIn('vp-voice') };
  // Empty addresses pass. With ElevenLabs the speaking address is not checked, because its row is
  // hidden and the player could not mend it.
  if ([stt.url, eleven ? '' : tts.url].some((url) => url && !hostOf(url)))
    return 'Addresses must start with https://.';
  // Read before any wait or redraw, so the keys belong with the addresses read just above.
  const typedKeys = Object.entries({ stt: typedIn('vp-stt-key'), tts: typedIn('vp-key') });
  try {
    // With host A stored, typing host B or clearing the box empties the slot; staying on A, or
    // having had no host, does not.
    if (isLeft(hostOf(byok().stt?.url), hostOf(stt.url))) await emptySlot('stt');
    if (!eleven && isLeft(serviceId(), hostOf(tts.url))) {
      await leaveService();
      // Its name leaves the box too.
      drawSpeaking();
    }
    // Must follow the emptying above, which would otherwise take the new key away with the old
    // one. Spreading ownService() first keeps fields that have no box here, such as styleTags.
    setByok({ stt, tts: { ...ownService(), ...tts, provider: eleven ? 'eleven' : 'openai' } });
    // An empty key box skips the vault, so saving other fields leaves the stored key in place.
    await Promise.all(
      typedKeys.map(async ([slot, key]) => key && vault.keySet({ slot, value: headerSafe(key) })),
    );
  } catch {
    return KEY_FAILED;
  }
  // Reached only when everything was stored; after a failure the boxes are not marked as saved.
  listening.saved(forListening);
  speaking.saved(forSpeaking);
  await refreshKey();
  // Empty words mean success; callers take any others as trouble and show them.
  return '';
}
