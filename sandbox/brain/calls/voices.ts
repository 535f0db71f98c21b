/** The voices that the player has chosen for their Ruza, and the mixes that they have saved. */
import type { VoiceBlock } from '../../../src/companion/link/protocol/calls';
import type { Section } from '../../page/drawer/controls';
import { keep, kept } from '../surroundings';

/**
 * Kept in the save, so each save has its own choice of voices.
 */
interface Voices {
  engine: string;
  /** By Zoi id. */
  picks: Record<string, Pick<VoiceBlock, 'pick' | 'lang'>>;
  presets: NonNullable<VoiceBlock['presets']>;
}

declare module '../../../src/core/host-env' {
  interface SaveState {
    hcVoices?: Voices;
  }
}

/**
 * Reading does not store the defaults; they enter the save with the first change.
 */
export const voices = (): Voices => kept().hcVoices ?? { engine: 'qwen', picks: {}, presets: [] };

/**
 * Merges only the top level: a new `picks` or `presets` replaces the old one whole, so pass the
 * entries that should stay as well.
 */
export function changeVoices(change: Partial<Voices>): { ok: true } {
  kept().hcVoices = { ...voices(), ...change };
  keep();
  return { ok: true };
}

export const voiceSection = (): Section => ({
  title: 'Voices',
  controls: [
    {
      kind: 'choice',
      label: 'Engine',
      // The first of each pair is what gets stored, the second what is shown.
      options: () => [
        ['qwen', 'Qwen'],
        ['kokoro', 'Kokoro'],
      ],
      get: () => voices().engine,
      set: (engine) => changeVoices({ engine }),
    },
  ],
});
