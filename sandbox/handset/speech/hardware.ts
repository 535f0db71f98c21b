import type { Tone } from '../../../src/companion/native/speech';

export interface Utterance {
  text: string;
  /** Empty for the phone's own voice. */
  voice: string;
  speed?: number;
  pitch?: number;
  volume?: number;
}

/** The loudspeaker, the microphone and the network of wherever the phone is simulated. Each stops at its signal. */
export interface SpeechHardware {
  say(utterance: Utterance, stop: AbortSignal): Promise<void>;
  tone(kind: Tone, ms: number, stop: AbortSignal): void;
  listen(heard: (words: string) => void, stop: AbortSignal): void;
  post(url: string, json: string, key: string, stop: AbortSignal): Promise<Response>;
}
