import type { Tone } from '../../../src/chatkit/model/extras';
import type { TapbackKind } from '../../../src/core/records/conversation';
import type { Scene } from './scene';

export const VOICES = ['warm', 'dry', 'teasing', 'formal', 'slang'] as const;
export type Voice = (typeof VOICES)[number];

/**
 * What can be said about one topic. A key is a voice, "any", or a cue: something that holds in the scene
 * (`cuesOf`) or was heard in the text. The first cue that has lines shuts out all others, so a cue is also how
 * a line is kept from the wrong person. In a line " | " starts a new text, and "{slot}" is filled in; a line
 * with an empty slot is not used.
 */
export type Lines = Record<string, readonly string[]>;

export type Slots = Record<string, string | undefined>;

/** One sentence of the other's newest texts. */
export interface Sentence {
  written: string;
  /** In lower case, without apostrophes, marks or shorthand. */
  plain: string;
  asks: boolean;
  /** The number of the text it stands in. */
  n?: number;
}

export interface Heard {
  cue?: string | false;
  slots?: Slots;
  /** In place of the topic's own. */
  lines?: Lines;
  /** What the lines promise, in the words that the prompt gives for it. */
  do?: string;
}

export interface Topic {
  /** A pattern is tried on the plain sentence. */
  hears: RegExp | ((sentence: Sentence, scene: Scene) => Heard | boolean | null | undefined);
  lines?: Lines;
  /** Answered only when the other said nothing weightier. */
  light?: true;
  /** The talk is at rest after this, so the Zoi may ask something. */
  opens?: true;
  emoji?: readonly string[];
  thoughts?: Lines;
  /** Any but a neutral one moves the relationship a little. */
  tone?: Tone;
  /** Steps of friendship. */
  bond?: number;
  react?: TapbackKind;
  /** What the Zoi thinks of the other from now on. */
  feel?: string;
  /** The reason for which the Zoi blocks the other. */
  blocks?: string;
}
