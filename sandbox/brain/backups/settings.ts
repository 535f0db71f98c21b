/*
 * Keeps a copy of the settings on the shelf, with the secrets cut out and sealed apart under
 * 'keys', and a short log of key events. Reading, replacing and thinning out the key copy run one
 * after another through keyWork, so no job works on a copy that another is changing. savedSettings
 * joins both halves again.
 */
import type { BackupBrain } from '../../../src/core/brain/mod/folders';
import type { Settings } from '../../../src/core/records/settings-record';
import { putBack, type Secret, secretsIn, withoutSecrets } from '../settings/secrets';
import { seal, unseal } from '../settings/vault';
import { fromShelf, shelve } from '../shelf';

const KEY_LOG_LINES = 40;

/** Sealing takes a moment, so the work on the keys' copy waits in line. */
let keyWork: Promise<unknown> = Promise.resolve();

function inLine<T>(work: () => Promise<T>): Promise<T> {
  const done = keyWork.then(work);
  // The queue goes on after a failed job, while that job's caller still gets the error through
  // done.
  keyWork = done.catch(() => {});
  return done;
}

async function keyCopy(): Promise<Secret[]> {
  const sealed = fromShelf<string>('keys');
  return sealed ? JSON.parse(await unseal(sealed)) : [];
}

async function storeKeyCopy(secrets: Secret[]): Promise<void> {
  shelve('keys', secrets.length > 0 ? await seal(JSON.stringify(secrets)) : null);
}

const keyLog = (): string[] => fromShelf('key_log') ?? [];

export const settingsBackup = {
  /** A link to a phone is made anew, never brought back. */
  backupSettings({ phoneLink: _, ...cfg }) {
    const secrets = secretsIn(cfg);
    shelve('settings', { cfg: JSON.parse(withoutSecrets(cfg)), at: Date.now() });
    void inLine(() => storeKeyCopy(secrets));
  },

  savedSettings: () =>
    inLine(async () => {
      const saved = fromShelf<{ cfg: Settings; at: number }>('settings');
      // Keys that were sealed in another browser are lost; the rest is still worth having.
      if (saved) putBack(saved.cfg, await keyCopy().catch(() => []));
      return saved;
    }),

  keyCopyDrop: (picks) =>
    inLine(async () => {
      // picks marks what to drop and sees a dotted path: path a, b with field key gives 'a.b.key'.
      const stays = ({ path, field, url }: Secret) =>
        !picks([...path, field].join('.'), { url: String(url) });
      await storeKeyCopy((await keyCopy()).filter(stays));
    }),

  keyLogAdd(event, fields) {
    const line = `${new Date().toISOString()} ${event} ${withoutSecrets(fields)}`;
    // A forty-first line pushes out the oldest.
    shelve('key_log', [...keyLog(), line].slice(-KEY_LOG_LINES));
  },
  keyLogClear: async () => shelve('key_log', null),
  keyLogText: async () =>
    keyLog().length > 0 ? ['Key history:', ...keyLog()].join('\n') : 'Key history: empty',
} satisfies BackupBrain;
