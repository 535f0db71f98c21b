/** Which services listen and speak. The player's choice is kept on the phone; the maker's addresses come from the game. */

import { authorityOf } from '../../ai/providers/headers';
import { isRecord } from '../../core/basics/text';
import { device } from '../../core/host-env';
import type { VoiceBlock } from '../link/protocol/calls';
import { replica } from '../replica/record';

const LISTEN_KEY = 'hc_call_listen';
const SPEAK_KEY = 'hc_call_speak';
const OWN_SERVICES_KEY = 'hc_byok';

export type ListenPref = 'auto' | 'phone' | 'own';
export type SpeakPref = 'auto' | 'own';

/** The player's own services ("bring your own key"). Their keys are in the vault, never here. */
export interface Byok {
  stt?: { url?: string; model?: string };
  tts?: {
    /** "eleven", or else a service of the OpenAI kind. */
    provider?: string;
    url?: string;
    model?: string;
    voice?: string;
    /** By `voiceKey()`, for those who do not speak in `voice`. */
    byZoi?: Record<string, string>;
    /** On unless false. */
    styleTags?: boolean;
  };
}

export function pref(): ListenPref {
  const stored = device.get(LISTEN_KEY);
  return stored === 'phone' || stored === 'own' ? stored : 'auto';
}

export const setPref = (choice: ListenPref): boolean => device.set(LISTEN_KEY, choice);

export const speakPref = (): SpeakPref => (device.get(SPEAK_KEY) === 'own' ? 'own' : 'auto');

export const setSpeakPref = (choice: SpeakPref): boolean => device.set(SPEAK_KEY, choice);

/** A fresh copy each time: change it, and store it whole. */
export function byok(): Byok {
  const stored = device.getJson(OWN_SERVICES_KEY);
  return isRecord(stored) ? stored : {};
}

/** The player's own speaking service. */
export type OwnService = NonNullable<Byok['tts']>;

export const ownService = (): OwnService => byok().tts ?? {};

export const setByok = (own: Byok): boolean => device.setJson(OWN_SERVICES_KEY, own);

export const isEleven = ({ provider }: OwnService = ownService()): boolean => provider === 'eleven';

/** Empty for anything but an https address, and for one in which a second host could hide. */
export const hostOf = (url = ''): string =>
  /^https:/i.test(url) ? authorityOf(url).replace(/:\d+$/, '') : '';

/** Whose service it is. Its key and its voices are good for nobody else's. */
export const serviceId = (service = ownService()): string =>
  isEleven(service) ? 'eleven' : hostOf(service.url);

/** Names a Zoi's own voice: no other service has it, and in another save the same id is a stranger's. */
export const voiceKey = (zoi: string): string => `${serviceId()} ${replica.session.saveId} ${zoi}`;

/** The player may have typed a bare host, a base with its version, or a whole route. */
export function route(url: string | undefined, tail: 'speech' | 'transcriptions' | 'voices'): string {
  const typed = (url ?? '').trim().replace(/\/+$/, '');
  const base = typed.replace(/\/audio\/(speech|transcriptions)$/, '');
  if (!typed) return '';
  return base !== typed || /\/v\d+$/.test(base) ? `${base}/audio/${tail}` : `${base}/v1/audio/${tail}`;
}

export const voiceBlock = (): VoiceBlock => replica.voice ?? {};

export const engine = (): 'qwen' | 'kokoro' => (voiceBlock().engine === 'kokoro' ? 'kokoro' : 'qwen');
