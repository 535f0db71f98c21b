import type { SpeakTiming } from '../native/speech';

/** A service that fails during a call is not tried again in it. */
export const noFallbacks = () => ({
  /** A recorded clip failed: the phone's recognizer listens. */
  rigDown: false,
  /** The speaking service failed: the phone's voice speaks. */
  ttsDown: false,
  /** The answer could not be streamed: the game answers whole. */
  chatOff: false,
  limitNoted: false,
  /** Why the voice changed. The call shows it after the line, and clears it. */
  speakNote: '',
});

/** What listening and speaking know of the call in progress. */
export const voiceState = {
  ...noFallbacks(),
  /** Who speaks on the call, whoever is played by now; empty outside a call. */
  callWho: '',
  callVoice: '',
  callLang: '',
  /** Sent with each of a call's requests to the maker's voice server. */
  speakCallId: '',
  /** Since when, and for how long, the maker's streamed route is left alone. It outlives a call. */
  streamOff: { at: 0, ms: 0 },
  lastTiming: null as SpeakTiming | null,

  /** Why the last recording gave no words. */
  lastError: '',
  /** The recording in progress sets these three. */
  onReady(): void {},
  onStopped(): void {},
  onError(_code: number): void {},
};

/** The call's language, unless that is English or unknown. */
export const foreignLanguage = (): string => (voiceState.callLang === 'en' ? '' : voiceState.callLang);
