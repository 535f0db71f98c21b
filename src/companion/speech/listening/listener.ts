/** One way of turning speech into words. */
export interface Listener {
  /** Rejects with a sentence for the player. `keep` restarts quietly, and keeps the words heard so far. */
  begin(keep: boolean, stillWanted: () => boolean): Promise<void>;
  /** The words, or none. Never rejects. */
  finish(): Promise<string>;
  cancel(): void;
}

export const MIC_REFUSED = 'Allow the microphone for Nimbla to talk.';
export const MIC_FAILED = 'The microphone could not start.';
export const NO_RECOGNIZER = 'Speech recognition is not available on this phone.';

/** What a recognizer has made of the recording in progress. */
export const heard = {
  words: '',
  /** The words from before a quiet restart. */
  kept: '',
  at: 0,
  final: false,
  /** For the note on a recording that caught nothing: the count of partial results, and a letter for each event. */
  events: 0,
  states: '',
};

export function startHearing(keep: boolean): void {
  Object.assign(heard, keep ? { kept: heard.words } : { words: '', kept: '', events: 0, states: '' });
  Object.assign(heard, { at: 0, final: false });
}

/** Each result replaces the one before it. */
export function hear(text: string | undefined): void {
  if (text) Object.assign(heard, { words: heard.kept ? `${heard.kept} ${text}` : text, at: Date.now() });
}
