/** What happens to a request while the game is away. */
export type Policy =
  /** It waits in the outbox, and goes later in order. */
  | 'queued'
  /** The same, but nobody is told that it waits, or that it came to nothing: that is no loss, or its chat shows it. */
  | 'queued unsaid'
  /** The phone changes only once the game has done it. */
  | 'now or never'
  /** Sent once; the sender handles a failure. */
  | 'direct'
  /** Kept apart as a setting until the game has it. */
  | 'pending'
  /** Kept, and sent again until the game answers. */
  | 'until answered';

export interface Op<Args, Result> {
  policy: Policy;
  timeoutMs: number;
  /** Never set: it only carries the two types. */
  types?: { args: Args; result: Result };
}

export const REQUEST_MS = 20_000;

export const op = <Args = NoArgs, Result = unknown>(
  policy: Policy = 'direct',
  timeoutMs = REQUEST_MS,
): Op<Args, Result> => ({ policy, timeoutMs });

export type NoArgs = Record<never, never>;

/** The save and the Zoi that a request is for. The game refuses one that no longer fits. */
export interface Context {
  saveId: string;
  ownerId: string;
}

/** A refusal comes as an answer whose `ok` is false, with words for the player if the game has any. */
export interface Outcome {
  ok: boolean;
  error?: string;
}
