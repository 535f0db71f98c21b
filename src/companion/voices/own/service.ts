/** The player's own speaking service, as it is stored. */
import {
  byok,
  hostOf,
  isEleven,
  type OwnService,
  ownService,
  pref,
  route,
  setByok,
  speakPref,
} from '../../speech/prefs';

export const NEEDS_APP = 'This needs the phone app.';
export const KEY_REFUSED = 'Your service did not accept the key.';

/** Custom provider, or else Nimbla Voice. The mode itself is never stored. */
export const ownMode = (): boolean => pref() === 'own' || speakPref() === 'own';

export function changeService(change: OwnService): void {
  setByok({ ...byok(), tts: { ...ownService(), ...change } });
}

/** There is somebody to ask. */
export const serviceNamed = (): boolean => isEleven() || Boolean(ownService().url);

export const providerName = (service?: OwnService): string =>
  isEleven(service) ? 'ElevenLabs' : 'OpenAI-compatible';

export const hostWords = (service = ownService()): string =>
  (!isEleven(service) && hostOf(service.url)) || providerName(service);

export const voiceHint = (): string => (isEleven() ? 'Voice ID' : 'alloy');

export const modelsUrl = (): string =>
  route(ownService().url, 'speech').replace(/\/audio\/speech$/, '/models');
