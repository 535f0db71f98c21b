import { port } from '../../core/port';

interface PresetVoice {
  id: string;
  language: string;
}

/** The maker's preset voices. */
export const presets = port('the voice catalogue', 'phone', {
  catalog: (): readonly PresetVoice[] => [],
  qvoice: (_id: string | undefined): PresetVoice | undefined => undefined,
  /** The Automatic voice of that Zoi, or of the played one. Empty when there is none. */
  autoQwen: (_zoi?: { seed: string; gender?: string; teen?: boolean }): string => '',
});

/** The screens on which voices and their services are chosen. */
export const voiceSettings = port('the voice settings', 'phone', {
  /** Draws the Voice provider row in Settings. */
  drawListen(): void {},
  /** Draws the Voice provider page, after a key has changed. */
  redrawPage(): void {},
  /** Fills the Voice row of the played Zoi's own card. */
  profileVoice(): void {},
  /** Whether that ElevenLabs model takes style tags, and a mood's tag. */
  styleOn: (_model: string): boolean => false,
  styleTag: (_mood: string): string => '',
});
