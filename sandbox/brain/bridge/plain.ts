import { PLAIN_KEYS, type Settings } from '../../../src/core/records/settings-record';

const isPlain = (value: unknown): boolean => /^(string|number|boolean)$/.test(typeof value);

const only =
  (keys: readonly string[]) =>
  (settings: Settings): Settings =>
    Object.fromEntries(
      Object.entries(settings).filter(([key, value]) => keys.includes(key) && isPlain(value)),
    );

/** Nothing that says where or how the AI is reached goes to the phone, or is taken from it. */
export const forPhone = only(PLAIN_KEYS);
export const fromPhone = only([...PLAIN_KEYS, 'newsScan']);
