import { port } from '../../core/port';
import type { ProviderInfo, ProviderOption } from '../../core/records/provider-info';
import type { PrivacyAnswer, PrivacyArgs } from '../../screens/account/rules/privacy';
import { NO_STRIKES, type StrikesAnswer } from '../../screens/account/rules/strikes';
import { NO_KEY, type UsageAnswer } from '../../screens/account/rules/usage';

const offline = (): Promise<never> => Promise.reject(new Error('offline'));

/** What the account's screens need of the phone's provider page, which talks to the game and keeps the key's copy. */
export const providerPage = port('the provider page', 'phone', {
  /** The game's last answer; null before the first. */
  info: (): ProviderInfo | null => null,
  /** The maker's service in that answer; also undefined while the game does not answer. */
  service: (): ProviderOption | undefined => undefined,
  /** The fingerprint of the key's copy in the phone's vault; empty without one. */
  copyTag: (): string => '',
  /** Asks the game again, and has the account's rows redrawn afterwards. */
  show(): void {},
  /** False only when the link knows that the game is away. */
  gameUp: (): boolean => true,
  gameKey: async () => ({ reached: false, keySet: false, dead: false }),
  /** Saves a new key in the game and in the vault, and makes the service the provider in use. Rejects if not saved. */
  linkKey: (_key: string, _tierLabel: string): Promise<unknown> => offline(),
  /** Fetches the game's key into the vault, even over one that is there. */
  takeGameKey(): void {},
  forgotKey(): void {},
  /** Rejects, with nothing cleared, when the game does not answer. */
  unlink: (): Promise<unknown> => offline(),
  // These three never reject.
  usage: async (): Promise<UsageAnswer> => NO_KEY,
  privacy: async (_op: string, _args: PrivacyArgs): Promise<PrivacyAnswer> => NO_KEY,
  strikes: async (): Promise<StrikesAnswer> => NO_STRIKES,
});
