/** What `ask` answers with: a parsed reply, with any fields and any status of the caller's own. */
export interface Answer {
  /** Anything but "unread" and "read" is an answer to show. */
  status: string;
  texts: string[];
  thought?: string;
}

/** How an exchange ends without an answer. Only an optional one ends as "unread" here. */
type NoAnswer =
  | { status: 'superseded'; texts: string[] }
  | { status: 'failed'; guard?: true }
  | { status: 'setup' }
  | { status: 'unread' };

export type ExchangeResult<A extends Answer = Answer> = A | NoAnswer;

export type ReceiptState = 'sent' | 'delivered' | 'read' | 'failed';

/** The caller's side of one exchange. Read at the moment of use, so plain fields may change on the way. */
export interface ExchangeHooks<A extends Answer = Answer> {
  /** The log source of this exchange's lines. */
  tag: string;
  /** Asks the AI. Attempts count from 1, through retries of every kind. */
  ask(attempt: number): Promise<A | null | undefined>;
  /** "read" comes with the answer. */
  receipt(state: ReceiptState, reply?: A): void;
  /** `pause` marks a short gap between pieces of typing, not the end of it. */
  typing(on: boolean, pause?: boolean): void;
  text(text: string, index: number): void;
  /** Called exactly once, unless the walk is cancelled. */
  finish(result: ExchangeResult<A>): void;
  /** The burst's quiet spell in ms; without one the AI is asked at once. */
  quiet?: number;
  /** The burst's cap in ms. */
  maxWait?: number;
  /** This answers a text that waited: short read pause and lead-in. */
  quick?: boolean;
  /** A text that a Zoi starts on its own: fewer retries, and never "Not delivered". */
  optional?: boolean;
  /** A newer text of the player's waits, so the rest of this answer comes out faster. */
  hurry?(): boolean;
  /** Newer texts of the player's are not in this request, so the walk stops. */
  superseded?(): boolean;
  /** A newer text joined the burst. */
  absorbed?(): void;
  /** The burst is closed and the AI is about to be asked. */
  gathered?(): void;
  /** "wait": the texts are not with the AI. */
  stage?(stage: 'wait' | 'answered'): void;
  /** The text about to be typed, and how long that takes. */
  drafting?(text: string, ms: number): void;
  /** Told once, in place of `finish`, when the walk is cancelled before its end. */
  cancelled?(): void;
}

export interface ExchangeHandle {
  /** Stops the walk for good: nothing more is shown and `finish` never comes. */
  cancel(): void;
  /** A newer text joins the open burst. False when it is too late, and the text needs its own exchange. */
  absorb(): boolean;
  /** The player is still typing: the quiet spell starts over. */
  hold(): void;
}
