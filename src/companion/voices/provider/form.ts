/** The form of Custom provider. It is drawn from what is stored; a key is never read back. */

import { setHint } from '../../../chatkit/thread/composer/hints';
import { setStatus } from '../../../chrome/kit/states';
import { drawSwitch } from '../../../chrome/kit/switch';
import { $, setHidden, setText } from '../../../core/basics/dom';
import { drawPresetCard, type ShownPreset } from '../../../screens/provider/preset-card';
import { speech } from '../../native';
import { keys, refreshKey } from '../../speech/keys';
import { byok, ownService, pref, setByok, setSpeakPref } from '../../speech/prefs';
import { styleOn } from '../../speech/speaking/style';
import { voiceState } from '../../speech/state';
import { refreshStyle } from '../own/lists';
import { changeService, hostOf, isEleven, NEEDS_APP, providerName, voiceHint } from '../own/service';
import { presetInUse, type VoicePreset, vpDelete, vpList, vpUse } from './presets';

const KEY_SAVED = 'Saved (type to replace)';
const OPENAI_KEY = 'sk-...';
const NO_TAGS = 'does not use style tags. Eleven v4 and v3 do.';

export const field = (id: string) => $<HTMLInputElement>(id);
export const typedIn = (id: string): string => field(id).value.trim();

export const byNote = (words: string, tone?: 'good' | 'bad' | 'busy'): void =>
  setStatus($('vp-note'), words, tone);

const modelNow = (): string => typedIn('vp-model') || ownService().model || '';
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
  if (!styleOn(modelNow())) return byNote(`This model ${NO_TAGS}`);
  byNote('');
  changeService({ styleTags: !tagsOn() });
  drawStyleRow();
}

async function usePreset(preset: VoicePreset): Promise<void> {
  setSpeakPref('own');
  voiceState.ttsDown = false;
  await vpUse(preset);
  await refreshKey();
  drawByok();
  byNote(`Now using ${preset.name}.`, 'good');
}

const shownPresets = (): ShownPreset[] =>
  vpList().map((preset) => ({
    name: preset.name,
    host: (!isEleven(preset) && hostOf(preset.url)) || providerName(preset),
    model: preset.voice,
    removes:
      "This removes the saved preset (its address, key, model and voice). The voice service you're using now stays as it is.",
    active: preset.id === presetInUse()?.id,
    use: () => void usePreset(preset),
    remove() {
      vpDelete(preset);
      drawByok();
    },
  }));

export function drawByok(): void {
  const [{ stt = {}, tts = {} }, eleven] = [byok(), isEleven()];
  const values = {
    'vp-stt-url': stt.url,
    'vp-stt-key': '',
    'vp-stt-model': stt.model,
    'vp-url': tts.url,
    'vp-key': '',
    'vp-model': tts.model,
    'vp-voice': tts.voice,
    'vp-name': presetInUse()?.name,
  };
  for (const [id, value] of Object.entries(values)) field(id).value = value ?? '';
  setHint(field('vp-stt-key'), keys.stt ? KEY_SAVED : OPENAI_KEY);
  setHint(field('vp-key'), keys.tts ? KEY_SAVED : eleven ? 'ElevenLabs API key' : OPENAI_KEY);
  setHint(field('vp-model'), eleven ? 'eleven_flash_v2_5' : 'tts-1');
  setHint(field('vp-voice'), voiceHint());
  setText($('vp-listen-value'), pref() === 'own' ? 'OpenAI-compatible' : 'This phone');
  setText($('vp-provider-value'), providerName());
  for (const row of $('vp-listen-card').querySelectorAll('.field-row')) setHidden(row, pref() !== 'own');
  setHidden($('vp-url-row'), eleven);
  drawStyleRow();
  if (eleven) void refreshStyle().then(drawStyleRow);
  drawPresetCard($('vp-presets-title'), $('vp-presets'), shownPresets);
}

/** Stores what is typed, the keys in the vault. Gives the words of what went wrong. */
export async function applyFields(): Promise<string> {
  const vault = speech('keySet');
  if (!vault) return NEEDS_APP;
  const eleven = isEleven();
  const stt = { url: typedIn('vp-stt-url'), model: typedIn('vp-stt-model') };
  const tts = { url: typedIn('vp-url'), model: typedIn('vp-model'), voice: typedIn('vp-voice') };
  if ([stt.url, eleven ? '' : tts.url].some((url) => url && !/^https:\/\//i.test(url)))
    return 'Addresses must start with https://.';
  const typedKeys = Object.entries({ stt: typedIn('vp-stt-key'), tts: typedIn('vp-key') });
  const storing = typedKeys.map(async ([slot, value]) => value && vault.keySet({ slot, value }));
  setByok({ stt, tts: { ...ownService(), ...tts, provider: eleven ? 'eleven' : 'openai' } });
  try {
    await Promise.all(storing);
  } catch {
    return 'The key could not be saved on this phone.';
  }
  await refreshKey();
  return '';
}
