/**
 * What other rooms ask of the account of the maker's AI service, none of which is built yet.
 * Each function gives the answer that its callers take as "nothing there".
 */

/** Asks the service heartbeat to look soon. */
export function hbKick(): void {}

const noKey = async () => ({ status: 0, body: { error: 'nokey' } });

export const usageApi = noKey;
export const privacyRun = (_op: 'status' | 'request' | 'cancel', _args?: unknown) => noKey();
export const strikesApi = async () => ({ status: 0, body: null, error: 'nokey' });
export const providerUnlink = () => ({ ok: false });

/** The account's access has been turned off. */
export const strikesOff = (): boolean => false;

/** The account's lines for the status banner. */
export const keyBannerView = (): { id: string; text: string; tone: string; pri: number; ms: number }[] => [];
