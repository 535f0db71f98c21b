import type { Disk } from './disk';
import { MOD_ID } from './folders';

export interface SettingsStore {
  get(section: string, key: string, modId?: string): string | null;
  set(section: string, key: string, value: string, modId?: string): void;
}

/** One text for each mod, section and key. What the two halves of the mod tell each other ends with the run. */
export function settingsStore(disk: Disk, scratch: Disk): SettingsStore {
  const diskFor = (section: string): Disk => (section.startsWith('lua_') ? scratch : disk);
  const file = (section: string, key: string, modId = MOD_ID): string => `cfg/${modId}/${section}/${key}`;
  return {
    get: (section, key, modId) => diskFor(section).read(file(section, key, modId)),
    set: (section, key, value, modId) => diskFor(section).write(file(section, key, modId), value),
  };
}
