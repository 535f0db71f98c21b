/** What the two ends of the link tell each other about calls and voices. */
import type { Outcome } from './op';

/** "me" is whoever holds the phone. */
export interface SpokenLine {
  r: 'me' | 'zoi';
  t: string;
}

export interface MoodPart {
  t: string;
  mood?: string;
}

export interface CallStart extends Outcome {
  id?: string;
  /** Absent on a call with the played Zoi. */
  other?: string;
  name?: string;
  /** "in": the other Zoi rang, and speaks first. */
  dir?: 'in' | 'out';
  voice?: string;
  gender?: string;
  teen?: boolean;
}

export interface SpokenAnswer extends Outcome {
  text?: string;
  parts?: MoodPart[];
  /** The Zoi hangs up after this line. With `ok` false, the game no longer has the call. */
  end?: boolean;
}

/** A chat request that the game has built and the phone sends. */
export interface PreparedStream {
  url: string;
  model: string;
  messages: unknown[];
  maxTokens: number;
  /** Somebody on the call is younger than a young adult. */
  young?: boolean;
}

export interface Prep extends Outcome {
  stream?: PreparedStream;
  /** The game has no stream to offer, and will answer whole. */
  fallback?: boolean;
}

/** The raw reply of a streamed turn, and what of it was heard. */
export interface TurnSaid {
  text: string;
  said: MoodPart[];
  cut: boolean;
}

export interface CallRecord {
  id: string;
  /** The game's running day, and its time as "16:45". */
  day?: number;
  time?: string;
  secs?: number;
  other?: string;
  name?: string;
  lines?: SpokenLine[];
}

/** The played Zoi's voice, and where the maker's voice server is. */
export interface VoiceBlock {
  engine?: string;
  /** Speech recognition. */
  url?: string;
  model?: string;
  speechUrl?: string;
  speechModel?: string;
  /** A voice or a mix; empty for Automatic. */
  pick?: string;
  /** Kokoro's automatic voice. */
  auto?: string;
  presets?: { id: string; name: string; voice: string }[];
  gender?: string;
  teen?: boolean;
  lang?: string;
  speed?: number;
}

/** How long a turn took, for the game's log. The times count from its start. */
export interface TurnTiming {
  route: 'live' | 'stream' | 'whole';
  words: number;
  cut: boolean;
  clips?: number;
  text_first_ms?: number;
  text_all_ms?: number;
  audio_first_ms?: number;
  gap_max_ms?: number;
  gap_total_ms?: number;
  tts_first_ms?: number;
  tts_slowest_ms?: number;
  underruns?: number;
}
