/** The preset voices as the app lists them, and the Automatic choice among them. */

import { idHash } from '../../../core/basics/text';
import { services } from '../../../core/services';
import { session } from '../../../core/session';
import { voiceBlock } from '../prefs';
import type { PresetVoice, VoiceCatalog } from './presets';

declare module '../../../core/services' {
  interface Services {
    HalcyraVoiceCatalog: VoiceCatalog;
  }
}

let kept: { from: PresetVoice[]; length: number; shown: PresetVoice[] } | null = null;

/** Women, then men, then any gender. */
export const gOrd = ({ gender }: PresetVoice): number => (gender === 'f' ? 0 : gender === 'm' ? 1 : 2);

const isPreset = ({ mine, auto }: PresetVoice): boolean => !mine && !auto;

export const inNumberOrder = (a: PresetVoice, b: PresetVoice): number =>
  gOrd(a) - gOrd(b) || (a.id < b.id ? -1 : 1);

/** Only the names are numbered. A pick is an id, so another numbering never changes a Zoi's voice. */
export function catalog(): readonly PresetVoice[] {
  const { voices, hidden = [], gender_fix = {} } = services.HalcyraVoiceCatalog ?? {};
  if (!voices) return [];
  if (kept?.from === voices && kept.length === voices.length) return kept.shown;
  for (const voice of voices) voice.gender = gender_fix[voice.id] ?? voice.gender;
  const shown = voices.filter(({ id }) => !hidden.includes(id));
  for (const [place, voice] of shown.filter(isPreset).sort(inNumberOrder).entries())
    voice.name = `Voice ${place + 1}`;
  kept = { from: voices, length: voices.length, shown };
  return shown;
}

export const qvoice = (id: string | undefined): PresetVoice | undefined =>
  catalog().find((voice) => voice.id === id);

/** The played Zoi's pick. One that the catalogue lacks counts as Automatic, which is empty. */
export const qpick = (): string => qvoice(voiceBlock().pick)?.id ?? '';

function narrowed(voices: PresetVoice[], fits: (voice: PresetVoice) => boolean): PresetVoice[] {
  const fitting = voices.filter(fits);
  return fitting.length > 0 ? fitting : voices;
}

interface Speaker {
  seed: string;
  gender?: string;
  teen?: boolean;
}

export function autoChoices({ gender, teen }: Omit<Speaker, 'seed'>): PresetVoice[] {
  const all = catalog().filter(isPreset);
  const wishes: ((voice: PresetVoice) => boolean)[] = [
    (voice) => voice.teen === Boolean(teen),
    (voice) => voice.gender === gender,
    (voice) => voice.moods.length > 1,
  ];
  const english = all.filter(({ language }) => language === 'English');
  return english.length > 0 ? wishes.reduce(narrowed, english) : all;
}

/** Always the same voice for the same Zoi; the played one unless named. Empty when there is none. */
export function autoQwen(zoi: Speaker = { ...voiceBlock(), seed: session.ownerId ?? '' }): string {
  const choices = autoChoices(zoi);
  return choices[idHash(zoi.seed) % choices.length]?.id ?? '';
}
