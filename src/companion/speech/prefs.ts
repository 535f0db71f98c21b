/** Which services listen and speak. The player's choice is kept on the phone; the maker's addresses come from the game. */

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

export const ownService = (): NonNullable<Byok['tts']> => byok().tts ?? {};

export const setByok = (own: Byok): boolean => device.setJson(OWN_SERVICES_KEY, own);

/** The player may have typed a bare host, a base with its version, or a whole route. */
export function route(url: string | undefined, tail: 'speech' | 'transcriptions' | 'voices'): string {
  const typed = (url ?? '').trim().replace(/\/+$/, '');
  const base = typed.replace(/\/audio\/(speech|transcriptions)$/, '');
  if (!typed) return '';
  return base !== typed || /\/v\d+$/.test(base) ? `${base}/audio/${tail}` : `${base}/v1/audio/${tail}`;
}

export const voiceBlock = (): VoiceBlock => replica.voice ?? {};

export const engine = (): 'qwen' | 'kokoro' => (voiceBlock().engine === 'kokoro' ? 'kokoro' : 'qwen');

export const phoneLanguage = (): string => navigator.language || 'en-US';
