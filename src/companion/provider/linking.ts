/** The account's changes to the key. The game has each first, and the phone's copy follows. */
import { link } from '../link';
import { readInfo, serviceOption } from './info';
import { clearVoiceKey, keepVoiceKey } from './key/vault';
import { load } from './page/load';

/** Every new link ends the old key, so the account asks this before it starts one. */
export async function gameKey() {
  const info = await readInfo();
  return {
    // A game that is still putting its saved keys back cannot tell.
    reached: info !== null && !info.keysPending,
    keySet: Boolean(info && serviceOption()?.keySet),
    dead: Boolean(info?.keyDead),
    reason: info?.keyReason ?? '',
  };
}

export async function linkKey(key: string, tier: string): Promise<void> {
  const answer = await link.request('provider.cloudSave', { key, tier });
  if (!answer?.ok) throw new Error(answer?.error || 'not saved');
  void keepVoiceKey(key);
  await link.request('provider.use', { id: 'cloud' });
  await load();
}

export function forgotKey(): Promise<void> {
  void clearVoiceKey();
  return load();
}

export async function unlink(): Promise<void> {
  await link.request('provider.unlink');
  await forgotKey();
}
