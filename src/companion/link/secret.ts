/** The link secret lives in the phone's Keystore; only a desktop browser, which has none, keeps it in the page. */
import { device } from '../../core/host-env';
import { quietly, speech } from '../native';

const SECRET_KEY = 'hc_link_secret';

const NOT_MOVED = 'Could not save the game link securely. Try again in Settings > Game link.';
const NOT_SAVED =
  'Could not save the game link on this phone. Keep the app open and try again in Settings > Game link.';

const keystore = () => speech('linkSecretGet');

const localSecret = (): string => device.get(SECRET_KEY) ?? '';

/** False when the secret was not kept. An empty one is removed. */
async function put(value: string): Promise<boolean> {
  const plugin = keystore();
  if (!plugin) return value ? device.set(SECRET_KEY, value) : device.remove(SECRET_KEY);
  const kept = await quietly(() =>
    (value ? plugin.linkSecretSet?.({ value }) : plugin.linkSecretClear?.())?.then(() => true),
  );
  return kept === true;
}

export function createSecretStore() {
  const state = { writes: 0, queue: Promise.resolve(true), error: '' };

  async function readKeystore(): Promise<string> {
    const saved = String((await quietly(() => keystore()?.linkSecretGet()))?.value || '');
    const secret = saved || localSecret();
    // An older version of the app kept the secret in the page's storage.
    if (secret && !saved && !(await put(secret))) state.error = NOT_MOVED;
    else device.remove(SECRET_KEY);
    return secret;
  }

  return {
    /** Why the secret could not be stored, in the player's words, until a later write succeeds. */
    error: (): string => state.error,

    /** At once without a Keystore. Never rejects. */
    read: (): string | Promise<string> => (keystore() ? readKeystore() : localSecret()),

    /** Writes run in the order asked, and only the newest decides the error. True when this was the newest. */
    async write(secret: string): Promise<boolean> {
      const turn = ++state.writes;
      state.queue = state.queue.then(() => put(secret));
      const kept = await state.queue;
      if (turn !== state.writes) return false;
      if (kept && keystore()) device.remove(SECRET_KEY);
      state.error = kept ? '' : NOT_SAVED;
      return true;
    },
  };
}
