import { port } from '../../core/port';
import type { ProviderInfo } from '../../core/records/provider-info';
import type { Settings } from '../../core/records/settings-record';

/** What the provider screen and the phone's provider operations need of the service's account. */
export const account = port('the account', 'game', {
  hbKick(): void {},
  /** The service has just come back, and this game waits for its turn to ask it. */
  hbHolding: (): boolean => false,
  hbDown: (): boolean => false,
  drawLinkRows(): void {},
  patSeenModels(_key: string, _models: string[]): void {},
  /** On a tier without Altavo, that model goes back to the built-in one. */
  patTierFit: (cloud: NonNullable<Settings['cloud']>) => cloud,
  /** A key that came from the phone or the developer card is in the settings. */
  keyStored(_how: { replaced: boolean }): void {},
  keyState: (): Pick<ProviderInfo, 'keyDead' | 'keyReason' | 'keyMsg' | 'news'> => ({
    keyDead: false,
    keyReason: '',
    keyMsg: '',
    news: '',
  }),
  banners: () => ({ strikesOff: false, keyBanner: [] as unknown[] }),
});
