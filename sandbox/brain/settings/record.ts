import { CLOUD } from '../../../src/ai/providers/cloud';
import type { Settings } from '../../../src/core/records/settings-record';
import { showToast } from '../../game/game';
import { gamePage } from '../../host/game-page';
import { fromShelf } from '../shelf';
import { globals } from '../surroundings';
import { mendSettings } from './mend';
import { NO_KEY_NEEDED, putBack, secretsIn, withoutSecrets } from './secrets';
import { seal, unseal } from './vault';

const SECTION = 'ui/phone/saved';
const RECORD_FILE = 'api_config';
const KEYS_FILE = 'api_keys';
const DAMAGED_FILE = 'api_config_damaged';
const DAMAGED_TOAST = {
  message: "Some of Nimbla's settings could not be read and are back at their defaults.",
  lifetime: 10,
};
const NEWCOMER = 'Robin';

const state = {
  record: {} as Settings,
  read: false,
  broughtBack: false,
  keysPending: false,
  /** Sealing takes a moment, so the work on the keys waits in line. */
  keyWork: Promise.resolve(),
};

const store = () => gamePage().game.settings;

/** The maker's service as the sandbox plays it, with a membership that is linked already. */
export const builtInAi = (): Settings => ({
  provider: 'cloud',
  url: CLOUD.url,
  key: NO_KEY_NEEDED,
  model: CLOUD.model,
  cloud: { key: NO_KEY_NEEDED, tier: 'Nimbla AI Cloud' },
});

/** A damaged record is kept aside as it was found. What could be read of it is laid over the settings backup. */
function storedRecord(): Settings {
  const text = store().get(SECTION, RECORD_FILE) || '{}';
  const { record: readable, damaged } = mendSettings(text);
  const backup = damaged.length > 0 ? fromShelf<{ cfg: Settings }>('settings') : null;
  state.broughtBack = backup !== null;
  if (damaged.length === 0) return readable;
  const record = { ...backup?.cfg, ...readable };
  store().set(SECTION, DAMAGED_FILE, text);
  store().set(SECTION, RECORD_FILE, JSON.stringify(record));
  globals.HalcyraLog?.warn('settings', 'damaged settings were set aside', { fields: damaged });
  if (!backup) showToast(gamePage().game, DAMAGED_TOAST);
  return record;
}

/** A newcomer has nothing to set up. The service is reached at today's address, unless none is wanted. */
function startingFrom(stored: Settings): Settings {
  const record = { playerName: NEWCOMER, ...stored };
  if (stored.provider === undefined && stored.url === undefined) return { ...builtInAi(), ...record };
  const builtIn = stored.provider === 'cloud' && stored.url !== '' && !stored.cloud?.url;
  return builtIn ? { ...record, url: builtInAi().url } : record;
}

function withKeys(what: string, work: () => Promise<void>): void {
  state.keyWork = state.keyWork
    .then(work)
    .catch(() => globals.HalcyraLog?.warn('settings', `the saved keys could not be ${what}`));
}

async function restoreKeys(sealed: string): Promise<void> {
  try {
    putBack(state.record, JSON.parse(await unseal(sealed)));
  } finally {
    state.keysPending = false;
  }
}

async function storeKeys(): Promise<void> {
  const secrets = secretsIn(state.record);
  store().set(SECTION, KEYS_FILE, secrets.length > 0 ? await seal(JSON.stringify(secrets)) : '');
}

export function readSettings(): void {
  const sealed = store().get(SECTION, KEYS_FILE);
  Object.assign(state, { record: startingFrom(storedRecord()), read: true, keysPending: Boolean(sealed) });
  if (sealed) withKeys('read', () => restoreKeys(sealed));
}

/** Settles once the keys are back in the record and every change to them is stored. */
export const keysSettled = (): Promise<void> => state.keyWork;

export const settings = {
  getCfg: (): Settings => state.record,
  update(patch: Partial<Settings>): void {
    Object.assign(state.record, patch);
    store().set(SECTION, RECORD_FILE, withoutSecrets(state.record));
    withKeys('stored', storeKeys);
  },
  settingsRead: () => state.read,
  keysPending: () => state.keysPending,
  restoredFromBackup: () => state.broughtBack,
};
