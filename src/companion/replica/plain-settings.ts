import { isRecord } from '../../core/basics/text';
import { PLAIN_KEYS, type Settings } from '../../core/records/settings-record';

/** The keys that the phone may keep. None of them says where or how the AI is reached. */
const SAFE_CFG: ReadonlySet<string> = new Set(PLAIN_KEYS);

/** These belong to one save, so they never wait for whichever save the game opens next. */
export const SAVE_ONLY: readonly (keyof Settings)[] = ['lastingOn', 'deathOn'];

const PLAIN_TYPES = ['string', 'number', 'boolean'];

const only = (record: unknown, keep: (key: string, value: unknown) => boolean): Settings =>
  Object.fromEntries(Object.entries(isRecord(record) ? record : {}).filter((entry) => keep(...entry)));

export const plainSettings = (record: unknown): Settings =>
  only(record, (key, value) => SAFE_CFG.has(key) && PLAIN_TYPES.includes(typeof value));

export const withoutSaveOnly = (settings: Settings): Settings =>
  only(settings, (key) => !SAVE_ONLY.some((name) => name === key));
