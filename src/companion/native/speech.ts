/** The part of the speech plugin that calls and voices use. A rejection's message is one word, such as "nokey". */

/** In milliseconds. */
export interface SpeakTiming {
  /** When the first sound came, on the clock of `Date.now()`. */
  playAt?: number;
  clips?: { ask: number; first: number; end: number; gap?: number }[];
  underruns?: number;
}

/** Speech that was hushed has not `failed`. */
export interface SpeakResult {
  failed?: boolean;
  /** How many clips were heard. */
  played?: number;
  status?: number;
  /** Seconds to wait after a 429. */
  retry?: number;
  /** "voice_minutes" when the month's minutes are used up; the next two fields then say more. */
  limit?: string;
  resets_at?: string;
  limit_minutes?: number | string | null;
  timing?: SpeakTiming;
}

/** Who speaks: the maker's voice server, or with `provider` the player's own service. */
export interface VoiceService {
  url: string;
  voice: string;
  provider?: 'openai' | 'eleven';
  model?: string;
  callId?: string;
}

/** One entry of each list for each clip. Pitch and volume are applied at playback. */
export interface ClipLists {
  sentences: string[];
  speeds?: number[];
  pitches?: number[];
  volumes?: number[];
  moods?: string[];
}

export interface LiveClip {
  text: string;
  speed: number;
  pitch: number;
  volume: number;
  mood: string;
}

export interface ChatResult {
  status?: number;
  /** The whole reply, as far as it came. */
  text?: string;
  aborted?: boolean;
  /** The service's guard cut it off. */
  blocked?: boolean;
}

export interface SpeechEvents {
  ready: undefined;
  partial: { text?: string };
  final: { text?: string };
  /** Android's recognizer codes. */
  error: { code: number };
  /** The speech is over; a "final" or an "error" follows. */
  end: undefined;
  chatDelta: { text?: string };
}

export type Tone = 'ring' | 'pickup' | 'hangup';

export interface CallSpeech {
  addListener<Name extends keyof SpeechEvents>(
    event: Name,
    listener: (detail: SpeechEvents[Name]) => void,
  ): unknown;

  // The phone's recognizer
  available(): Promise<{ available?: boolean } | undefined>;
  /** Rejects with "permission" or "unavailable". `quiet` leaves the start sound out. */
  start(how: { language: string; quiet: boolean }): Promise<unknown>;
  stop(): Promise<unknown>;
  cancel(): Promise<unknown>;

  // A recorded clip, sent for transcription with the key in `slot`
  recStart(): Promise<unknown>;
  recStop(to: {
    url: string;
    model: string;
    slot: string;
    language: string;
  }): Promise<{ skipped?: boolean; status?: number; text?: string } | undefined>;
  recCancel(): Promise<unknown>;

  /** The phone's own voice. */
  speak(line: { text: string; language: string }): Promise<unknown>;
  speakRemote(request: VoiceService & ClipLists & { speed?: number }): Promise<SpeakResult | undefined>;
  speakStream(request: VoiceService & ClipLists): Promise<SpeakResult | undefined>;
  /** Settles once it has been ended and its last clip heard. */
  speakLive(request: VoiceService): Promise<SpeakResult | undefined>;
  speakLiveAdd(clip: LiveClip): Promise<unknown>;
  speakLiveEnd(): Promise<unknown>;
  hush(): Promise<unknown>;

  /** Posts with the maker's key, and emits "chatDelta" for each piece of the reply. */
  chatStream(request: { url: string; json: string }): Promise<ChatResult | undefined>;
  chatAbort(): Promise<unknown>;

  toneStart(tone: { kind: Tone; ms: number }): Promise<unknown>;
  toneStop(): Promise<unknown>;
}
