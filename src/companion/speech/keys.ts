import { orElse } from '../../core/async';
import { quietly, speech } from '../native';
import { qbGame, serviceOption } from '../provider/info';
import { syncFresh } from '../provider/key/vault';
import { voiceSettings } from './ports';

/** Which slots of the vault hold a key. Each is absent until the vault has first answered. */
export const keys: { maker?: boolean; stt?: boolean; tts?: boolean } = {};

export const hasVault = (): boolean => Boolean(speech('keyStatus') && speech('recStart'));

export async function refreshKey(): Promise<void> {
  const vault = speech('keyStatus');
  if (!vault) return;
  const isSet = async (slot: string) => (await quietly(() => vault.keyStatus({ slot })))?.set === true;
  const [maker, stt, tts] = await Promise.all(['', 'stt', 'tts'].map(isSet));
  Object.assign(keys, { maker, stt, tts });
  voiceSettings.drawListen();
}

/** True when the game had a key that the vault lacked. */
export const fetchGameKey = (): Promise<boolean> => orElse(syncFresh, false);

export const gameHoldsKey = (): boolean => Boolean(serviceOption()?.keySet);

/** Where the maker's key comes from. `what` is empty, or a purpose such as " to hear voices". */
export function keyAdvice(what: string): string {
  if (gameHoldsKey()) return "The game's Nimbla key has not reached this phone yet. Try again in a moment.";
  return qbGame()
    ? `Paste your Nimbla AI key in the game, under Settings > AI text provider${what}.`
    : `Link Patreon in Settings > Patreon${what}.`;
}
