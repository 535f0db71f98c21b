import { errorText, isRecord } from '../../core/basics/text';

const FAILURE_KINDS = [
  'setup',
  'context',
  'http',
  'network',
  'timeout',
  'empty',
  'bad-reply',
  'repeat',
] as const;

/** What every failed AI request rejects with: a plain record, never an exception type. */
export interface Failure {
  kind: (typeof FAILURE_KINDS)[number];
  status?: number;
  /** For the log, never for the player: it may quote the server, redacted. */
  message: string;
  /** Fixed words for the player. */
  why?: string;
  /** Trying again cannot help. */
  fatal?: boolean;
  /** A relay gave up on a slow provider; a fresh try usually lands on a fast one. */
  gateway?: boolean;
  /** The maker's service briefly refuses: too many requests at once, or (`perMinute`) in this minute. */
  throttled?: boolean;
  perMinute?: boolean;
  /** The content guard held the reply back, and would do so again. */
  guard?: boolean;
  /** A linked membership's key was refused, which may be a hiccup of the service. */
  keyRefused?: boolean;
  /** How long the server says to wait; 0 when it says nothing. */
  waitMs?: number;
  /** The text released before the content guard cut the reply. */
  partial?: string;
  /** The player went over to another provider, which is asked at once. */
  left?: boolean;
  /** The maker's service has no key yet, so nothing was sent. */
  noKey?: boolean;
}

export const LEFT: Failure = { kind: 'network', message: 'another provider was chosen', left: true };

export const isFailure = (value: unknown): value is Failure =>
  isRecord(value) && FAILURE_KINDS.some((kind) => kind === value.kind);

/** Whatever a request was rejected with, seen as a failure of which any field but the message may be missing. */
export type FailureHints = Partial<Failure> & { message: string };

export const hintsOf = (thrown: unknown): FailureHints => ({
  ...(isRecord(thrown) ? thrown : {}),
  message: errorText(thrown),
});
