/** A place in the line for the maker's service. 0 is a place without a number. */
export function placeWords(position: number): string {
  if (position < 2) return position === 1 ? 'You are next' : 'Waiting for a free spot';
  return position === 2 ? '1 person is ahead of you' : `${position - 1} people are ahead of you`;
}

export const inSeconds = (ms: number): string => (ms / 1000).toFixed(1);

interface SavedPreset {
  name: string;
  asNew: boolean;
  /** Its key travels unencrypted. */
  openKey?: boolean;
}

export function savedPresetWords({ name, asNew, openKey }: SavedPreset): string {
  const saved = asNew ? `Saved as a new preset, "${name}", and in use.` : `Saved "${name}" and in use.`;
  return openKey ? `${saved} The address starts with http://, so your key travels unencrypted.` : saved;
}

const MOST_NUMBERED = 99;

/** A name that no saved provider has yet. */
export function uniqueName(name: string, presets: readonly { name?: string }[]): string {
  const numbered = Array.from({ length: MOST_NUMBERED - 1 }, (_, i) => `${name} ${i + 2}`);
  const isFree = (candidate: string) => presets.every((preset) => preset.name !== candidate);
  return [name, ...numbered].find(isFree) ?? `${name} ${Date.now()}`;
}
