/** The service key in the settings, and what the backup module keeps about it. */
import { CLOUD } from '../../ai/providers/cloud';
import { CLIENT_HOST } from '../../ai/providers/hosts';
import { isCloud } from '../../ai/providers/providers';
import { fresh } from '../../core/async';
import type { BackupBrain } from '../../core/brain/mod/folders';
import { door } from '../../core/door';
import type { Settings } from '../../core/records/settings-record';
import { services } from '../../core/services';
import { sharedCfg } from '../../core/settings';

export const privKey = (): string => sharedCfg().cloud?.key ?? '';

/** Gives a function that is true for as long as the key that is saved now still is. */
export const sameKey = (): (() => boolean) => fresh(() => [privKey()]);

/** The key history and the key's copy are a help, and their failure stops nothing. */
export async function askBackup(work: (backup: BackupBrain) => unknown): Promise<void> {
  try {
    if (services.HalcyraBackup) await work(services.HalcyraBackup);
  } catch {
    // Whoever asked goes on without it.
  }
}

/** An entry in the key history. It never holds a key. */
export function keyLog(
  event: string,
  fields: object,
  options?: { hadKey: boolean; explains?: boolean },
): void {
  void askBackup((backup) => backup.keyLogAdd?.(event, { ...fields, host: CLIENT_HOST }, options));
}

/** Takes the key out of the settings, and out of the copy from which it would be put back at the next start. */
export function forgetKey(event: string, fields: object, more?: Settings): Promise<void> {
  keyLog(event, fields, { hadKey: false, explains: true });
  const { keyOk: _, ...cloud } = sharedCfg().cloud ?? {};
  door.cfg.update({
    cloud: { ...cloud, key: '', tier: '' },
    ...(isCloud(sharedCfg()) && { key: '' }),
    ...more,
  });
  return askBackup((backup) =>
    backup.keyCopyDrop?.(
      (path, entry) => path === 'cloud.key' || entry?.url === CLOUD.url || entry?.url === 'nimbla',
    ),
  );
}
