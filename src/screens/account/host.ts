/** What differs between the hosts. The game holds the key and asks the service; the phone asks the game. */
import { port } from '../../core/port';
import type { ProviderInfo } from '../../core/records/provider-info';
import type { HostName } from '../../core/wiring';
import type { Answer, Fields } from './rules/answers';
import type { PrivacyAnswer, PrivacyArgs } from './rules/privacy';
import { NO_STRIKES, type StrikesAnswer } from './rules/strikes';
import type { Place } from './rules/summary';
import type { ModelChoice } from './rules/tiers';
import { NO_KEY, type UsageAnswer } from './rules/usage';

export const accountHost = port("the account's host", 'both', {
  platform: (): HostName => 'phone',
  keySet: (): boolean => false,
  /** The saved tier's label. */
  tier: (): string => '',
  place: (): Place | null => null,
  usage: async (): Promise<UsageAnswer> => NO_KEY,
  privacy: async (_op: 'status' | 'request' | 'cancel', _args: PrivacyArgs): Promise<PrivacyAnswer> => NO_KEY,
  strikes: async (): Promise<StrikesAnswer> => NO_STRIKES,
  /** Null while there is no choice to show. */
  model: (): ModelChoice | null => null,
  pickModel(_model: string): void {},
  /** The account page has opened. */
  pageOpened(): void {},
  /** Keeps the key of a sign-in. Rejects when the game did not get it. */
  storeKey: async (_key: string, _tierSlug: string): Promise<void> => {},
  unlink: async (): Promise<unknown> => undefined,
});

/** The game alone watches over the key and the service. */
export const keyKeeper = port("the key's keeper", 'game', {
  hbDown: (): boolean => false,
  /** The service has just come back, and background asks wait this many ms for their turn. */
  hbHold: (): number => 0,
  hbKick(): void {},
  /** Gives a function that says whether the key that is saved now still is. */
  sameKey: (): (() => boolean) => () => true,
  /** Asks the service about the saved key; null in a host that holds none. */
  testKey: (): Promise<Answer> | null => null,
  recheckLater(): void {},
  noteDeath(_reason: string): void {},
  askWhyTurnedOff(): void {},
  relinkTry(): void {},
  rejoin: () => ({ rlBusy: false, rlDone: false }),
  /** The start-up check has not ended. */
  bootChecking: (): boolean => false,
  /** Takes the place in line that a poll offered; false in a host that keeps none. */
  enterLine: (_token: string, _answer: Fields): boolean => false,
  /** The settings come from a backup, and with them perhaps another key or a place in line. */
  settingsRestored(_keyUnchanged: boolean): void {},
  drawBanners(): void {},
  drawQr(_canvas: HTMLCanvasElement, _text: string): void {},
});

/** The phone knows the account only as the game last reported it. */
export const gameReport = port("the game's report on the account", 'phone', {
  read: (): Pick<ProviderInfo, 'keyDead' | 'keyReason' | 'keyMsg' | 'news'> | null => null,
  reload(): void {},
  /** The game forgot its key, so the phone's copy goes too. */
  forgotKey(): void {},
  /** True when the game could not save a new key; the player has then been told. */
  linkGameClosed: (): boolean => false,
  /** Calls `go` unless the game is away or has a working key. */
  phoneLinkCheck: async (go: () => void): Promise<void> => go(),
});

/** While a place in line is saved, an old key counts as none. */
export const patLinked = (): boolean => accountHost.keySet() && !accountHost.place();
