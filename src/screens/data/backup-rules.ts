import { cloudPatch } from '../../ai/providers/cloud';
import { clockText } from '../../chatkit/thread/rules/clock';
import { MONTHS, pad2 } from '../../core/basics/text';
import type { Backup } from '../../core/brain/mod/backups';
import type { Preset, Settings } from '../../core/records/settings-record';

const KB = 1024;
const MB = KB * KB;

const SLOT_TITLES: Record<string, string> = {
  manual: 'Backed up by you',
  before: 'Before a restore',
  live: 'Latest',
};

/** "Oct 3, 14:05", in real time and in the game's clock format. */
export function whenText(at: number): string {
  const date = new Date(at);
  const time = clockText(`${pad2(date.getHours())}:${pad2(date.getMinutes())}`);
  return `${MONTHS[date.getMonth()]} ${date.getDate()}, ${time}`;
}

export const sizeText = (bytes: number): string =>
  bytes >= MB ? `${(bytes / MB).toFixed(1)} MB` : `${Math.max(1, Math.round(bytes / KB))} KB`;

/** The loaded save's first, then the newest. */
export const inPickerOrder = (backups: readonly Backup[]): Backup[] =>
  [...backups].sort((a, b) => Number(!a.current) - Number(!b.current) || b.at - a.at);

export const backupRow = ({ current, slot, at, label, bytes }: Backup) => ({
  section: current ? 'This save' : 'Other saves',
  title: `${SLOT_TITLES[slot] ?? 'Automatic'} · ${whenText(at)}`,
  sub: `${label} · ${sizeText(bytes)}`,
});

/** The keys' own copy may be lost. Two presets may have one address, for two accounts. */
function keyOf({ url, key, name }: Partial<Preset>, { own = {}, presets = [] }: Readonly<Settings>) {
  const saved: Partial<Preset>[] = [...presets, own].filter((other) => other.url === url);
  return key || (saved.find((other) => other.name === name) ?? saved[0])?.key;
}

/**
 * What of a settings backup is put back. An old deletion request would clear the chats a second time, an old place
 * in line would make a working key count as none, and the service's own old key may have ended with a later link.
 * So these only fill a gap, as after a reinstall.
 */
export function settingsPatch(backedUp: Settings, current: Readonly<Settings>): Settings {
  const { phoneLink: _, ...patch } = backedUp;
  // An old backup does not say who was in use, and one whose keys are lost must not get the key of another address.
  if (patch.url !== undefined) patch.provider ??= 'own';
  if (patch.url !== undefined && patch.url !== current.url) patch.key ??= keyOf(patch, current) ?? '';
  if (patch.own) patch.own = { ...patch.own, key: keyOf(patch.own, current) };
  if (patch.presets)
    patch.presets = patch.presets.map((preset) => ({ ...preset, key: keyOf(preset, current) }));
  for (const name of ['privacy', 'clearOwed', 'linkWait'] as const)
    if (current[name] !== undefined) delete patch[name];
  return current.cloud?.key ? { ...patch, ...cloudPatch(patch, current.cloud) } : patch;
}
