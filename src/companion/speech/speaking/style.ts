/** ElevenLabs' style tags: which models take them, and the tag of each mood. */
import { isRecord } from '../../../core/basics/text';

interface StyleTable {
  models: Record<string, { tags?: boolean } | undefined>;
  moods: Record<string, string | undefined>;
}

const ELEVEN_STYLE: StyleTable = {
  models: {
    eleven_v4: { tags: true },
    eleven_v4_turbo: { tags: true },
    eleven_v3: { tags: true },
    eleven_v3_conversational: { tags: true },
    eleven_multilingual_v2: { tags: false },
    eleven_flash_v2_5: { tags: false },
    eleven_flash_v2: { tags: false },
    eleven_turbo_v2_5: { tags: false },
    eleven_turbo_v2: { tags: false },
  },
  moods: {
    neutral: '',
    happy: '[happy]',
    excited: '[excited]',
    teasing: '[mischievously]',
    sad: '[sad]',
    tired: '[tired]',
    quiet: '[whispers]',
    annoyed: '[annoyed]',
  },
};

let table = ELEVEN_STYLE;

/** A newer table from the maker's site. Anything that is none leaves the one in use. */
export function takeStyleTable(given: unknown): void {
  if (isRecord(given) && isRecord(given.models) && isRecord(given.moods))
    table = { models: given.models, moods: given.moods } as StyleTable;
}

export const styleOn = (model: string): boolean => table.models[model]?.tags ?? /^eleven_v[34]/.test(model);

export const styleTag = (mood: string): string => table.moods[mood] ?? '';
