/** Which voice speaks now, and by which route. */
import { msSince } from '../../../core/basics/numbers';
import { session } from '../../../core/session';
import { repliesInEnglish, sharedCfg } from '../../../core/settings';
import type { MoodPart } from '../../link/protocol/calls';
import { speech } from '../../native';
import type { VoiceService } from '../../native/speech';
import { KOKORO_DEFAULT } from '../catalogue/kokoro';
import { autoQwen, qpick, qvoice } from '../catalogue/shown';
import { keys } from '../keys';
import { engine, ownService, pref, route, serviceId, speakPref, voiceBlock, voiceKey } from '../prefs';
import { voiceState } from '../state';
import { limit } from './limit';
import { clipsOf, type MoodPlan, planOf } from './plan';
import { styleOn, styleTag } from './style';
import { LANG_OF, QLANG_CODE } from './tables';
import { respell } from './wording';

const SPEECH_ROUTE = /\/v1\/audio\/speech$/;

/** The voice on the player's own service. */
export function ownVoice(): string {
  const { byZoi, voice = '' } = ownService();
  return byZoi?.[voiceKey(voiceState.callWho || session.ownerId || '')] || voice;
}

/** The player's own speaking service is chosen, and complete. */
export function ttsOwn(): boolean {
  const complete = ownVoice() && serviceId() && keys.tts;
  return speakPref() === 'own' && Boolean(complete && speech('speakStream'));
}

export const kokoroAuto = (): string => voiceBlock().auto || KOKORO_DEFAULT;

/** The played Zoi's. */
export const kokoroPick = (): string => voiceBlock().pick || kokoroAuto();

export function currentVoice(): string {
  if (ttsOwn()) return ownVoice();
  return voiceState.callVoice || (engine() === 'kokoro' ? kokoroPick() : qpick() || autoQwen());
}

export function langOf(voice: string): string {
  if (engine() === 'qwen') return QLANG_CODE[qvoice(voice)?.language ?? ''] ?? 'en';
  return LANG_OF[/^([a-z])[a-z]_./.exec(voice)?.[1] ?? ''] ?? 'en';
}

/** The maker's voice server can be asked. */
export const ttsReady = (): boolean => Boolean(speech('speakRemote') && keys.maker && voiceBlock().speechUrl);

/** A voice service speaks, and not the phone. The maker's stands in for an own service that is not complete. */
export function ttsOn(): boolean {
  if (voiceState.ttsDown) return false;
  const silenced = pref() === 'phone' && speakPref() !== 'own';
  return ttsOwn() || Boolean(ttsReady() && !silenced && currentVoice());
}

/** The maker's voice would speak, but the month's minutes are used up. */
export const limited = (): boolean => limit() !== null && !ttsOwn() && ttsOn();

function streamUrl(): string {
  const { speechUrl = '' } = voiceBlock();
  return SPEECH_ROUTE.test(speechUrl) ? speechUrl.replace(SPEECH_ROUTE, '/v1/nimbla/speak') : '';
}

/** An own service is always streamed. The maker's stream knows only Qwen's voices, at their natural speed. */
export function streamOn(): boolean {
  if (ttsOwn()) return true;
  const fits = engine() === 'qwen' && Math.abs((voiceBlock().speed ?? 1) - 1) <= 0.01;
  const { at, ms } = voiceState.streamOff;
  return Boolean(fits && speech('speakStream') && streamUrl()) && !limit() && msSince(at) >= ms;
}

export const makerService = (url: string): VoiceService => ({
  url,
  voice: currentVoice(),
  ...(voiceState.speakCallId && { callId: voiceState.speakCallId }),
});

export function ownSpeaker(voice: string): VoiceService {
  const { provider, url, model = '' } = ownService();
  return provider === 'eleven'
    ? { provider, url: '', model, voice }
    : { provider: 'openai', url: route(url, 'speech'), model, voice };
}

/** Whom a streamed line is asked of. */
export const ttsArgs = (): VoiceService => (ttsOwn() ? ownSpeaker(ownVoice()) : makerService(streamUrl()));

/** The clip with its mood's style tag in front, for an ElevenLabs model that takes them. */
export function styled(clip: string, mood = ''): string {
  const { provider, model = '', styleTags } = ownService();
  const tagged = ttsOwn() && provider === 'eleven' && styleTags !== false && styleOn(model);
  const tag = tagged && styleTag(mood);
  return tag ? `${tag} ${clip}` : clip;
}

/** The player's name, as the player says it. */
export function say(text: string): string {
  const { playerName = '', playerSay = '' } = sharedCfg();
  return respell(text, playerName.trim(), playerSay.trim());
}

export const moodPlan = (parts: MoodPart[], base: number, full = false): MoodPlan =>
  planOf(clipsOf(parts, { full, english: repliesInEnglish() }), base, engine() === 'qwen');

/** Empty where the web view has no random source. */
export function newSpeakCallId(): string {
  const bytes = globalThis.crypto?.getRandomValues?.(new Uint8Array(16)) ?? [];
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
}
