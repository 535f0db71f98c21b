/** The player's own speaking service, as it is stored. */
import { type Byok, byok, ownService, pref, route, setByok, speakPref } from '../../speech/prefs';

export type OwnService = NonNullable<Byok['tts']>;

export const NEEDS_APP = 'This needs the phone app.';
export const KEY_REFUSED = 'Your service did not accept the key.';

/** Custom provider, or else Nimbla Voice. The mode itself is never stored. */
export const ownMode = (): boolean => pref() === 'own' || speakPref() === 'own';

export function changeService(change: OwnService): void {
  setByok({ ...byok(), tts: { ...ownService(), ...change } });
}

export const isEleven = ({ provider }: OwnService = ownService()): boolean => provider === 'eleven';

/** There is somebody to ask. */
export const serviceNamed = (): boolean => isEleven() || Boolean(ownService().url);

export const providerName = (service?: OwnService): string =>
  isEleven(service) ? 'ElevenLabs' : 'OpenAI-compatible';

export const voiceHint = (): string => (isEleven() ? 'Voice ID' : 'alloy');

/** Empty for anything but an https address. */
export const hostOf = (url = ''): string => /^https:\/\/([^/:?#]+)/i.exec(url)?.[1]?.toLowerCase() ?? '';

export const modelsUrl = (): string =>
  route(ownService().url, 'speech').replace(/\/audio\/speech$/, '/models');
