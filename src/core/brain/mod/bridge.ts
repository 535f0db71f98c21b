/** The game's end of the phone link. */
export interface BridgeBrain {
  running?: {
    /** "connected" once the relay has accepted this game; anything else counts as still linking. */
    state(): string;
    /** The relay's last refusal as a word, or "". */
    problem(): string;
    clearProblem(): void;
    /** The relay forgets this game's link. */
    unlink(): unknown;
  };
  toBase64?(bytes: Uint8Array): string;
}
