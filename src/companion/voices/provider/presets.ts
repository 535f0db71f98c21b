/** Saved speaking services. Each has its key in the vault, in the slot named by its id. */

import { isRecord } from '../../../core/basics/text';
import { device } from '../../../core/host-env';
import { uniqueName } from '../../../screens/provider/words';
import { quietly, speech } from '../../native';
import { keys, refreshKey } from '../../speech/keys';
import { byok, isEleven, type OwnService, ownService, serviceId, setByok } from '../../speech/prefs';
import { hostWords, serviceNamed } from '../own/service';

const LIST_KEY = 'hc_voice_presets';
const IN_USE_KEY = 'hc_voice_preset';

export type VoicePreset = ReturnType<typeof settingsOf> & { id: string; name: string };

function settingsOf(service: OwnService) {
  const { url = '', model = '', voice = '' } = service;
  return { provider: isEleven(service) ? 'eleven' : 'openai', url, model, voice };
}

export function vpList(): VoicePreset[] {
  const stored: unknown = device.getJson(LIST_KEY);
  return Array.isArray(stored) ? (stored.filter(isRecord) as VoicePreset[]) : [];
}

export const presetInUse = (): VoicePreset | undefined =>
  vpList().find(({ id }) => id === device.get(IN_USE_KEY));

const vpNewId = (): string => `p_${Date.now().toString(36)}${Math.floor(Math.random() * 1296).toString(36)}`;

export const clearSlot = (slot: string) => quietly(() => speech('keyClear')?.keyClear({ slot }));

/** Fails when the vault keeps the key, which would be sent to the next service. */
export async function emptySlot(slot: 'stt' | 'tts'): Promise<void> {
  await clearSlot(slot);
  await refreshKey();
  if (keys[slot]) throw new Error('the vault keeps the key');
}

/** When there is no key to copy, the slot keeps the one it had. */
export const copyKey = (from: string, to: string) => quietly(() => speech('keyCopy')?.keyCopy({ from, to }));

/** The Ruza keep their own voices; the style switch goes back to on. */
export function vpUse(preset: VoicePreset): void {
  setByok({ ...byok(), tts: { ...settingsOf(preset), byZoi: ownService().byZoi } });
  device.set(IN_USE_KEY, preset.id);
}

const leavePreset = (): boolean => device.set(IN_USE_KEY, '');

/** The service that it set up stays, with its id, which tells that the player wants it kept no longer. */
export function vpDelete({ id }: VoicePreset): void {
  device.setJson(
    LIST_KEY,
    vpList().filter((preset) => preset.id !== id),
  );
  void clearSlot(id);
}

async function keepAs(name: string, known?: VoicePreset): Promise<void> {
  const [all, kept] = [vpList(), { id: known?.id ?? vpNewId(), name, ...settingsOf(ownService()) }];
  device.setJson(
    LIST_KEY,
    known ? all.map((preset) => (preset.id === kept.id ? kept : preset)) : [...all, kept],
  );
  device.set(IN_USE_KEY, kept.id);
  if (known && serviceId(known) !== serviceId(kept)) await clearSlot(kept.id);
  await copyKey('tts', kept.id);
}

/** Keeps the stored service under that name, or without one as the preset in use. */
export async function keepPreset(typedName: string): Promise<void> {
  const known = typedName
    ? vpList().find(({ name }) => name.toLowerCase() === typedName.toLowerCase())
    : presetInUse();
  const name = typedName || known?.name;
  if (!name) leavePreset();
  else if (serviceNamed()) await keepAs(name, known);
}

/**
 * Another service is about to take the place of the stored one, which must not be lost or saved over: one without a
 * name is kept under its host's. The key goes before the address changes, so that it is never there for another's.
 */
export async function leaveService(): Promise<void> {
  if (!device.get(IN_USE_KEY) && serviceNamed() && keys.tts) await keepAs(uniqueName(hostWords(), vpList()));
  await emptySlot('tts');
  leavePreset();
}
