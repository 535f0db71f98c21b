import type { ChatMessage } from './messages';

export interface ReplySchema {
  name?: string;
  schema: object;
}

/** What cutting a request to its token budget did. */
export interface FitResult {
  messages: ChatMessage[];
  /** What was removed, in order; empty when nothing was. */
  steps: string[];
  /** The estimate after and before cutting. */
  tokens: number;
  start: number;
  cap: number;
  over: boolean;
}

export interface ChatOptions {
  /** The log source of this request's lines; it also names the prompt kind. */
  tag?: string;
  /** Asked instead of the settings' model. */
  model?: string;
  stream?: boolean;
  /** A memory summary or a small game decision; absent for everything else. */
  role?: 'summary' | 'decision';
  /** A text that a Zoi starts on its own. */
  auto?: boolean;
  maxTokens?: number;
  /** Takes a slot even when all are busy, as one of them may be what is being looked into. */
  atOnce?: boolean;
  /** In ms, instead of the usual wait. */
  timeout?: number;
  /** Only the maker's service is sent one. */
  schema?: ReplySchema | null;
  /** The request was cut to its token budget. */
  onFit?(fit: FitResult): void;
  /** The request really starts, after any wait for the rate window or a slot. */
  onStart?(): void;
  /** The reply as far as it has arrived. It starts over when the request is asked again. */
  onPartial?(textSoFar: string): void;
  /** Developer builds log the system prompt. */
  logPrompt?: boolean;
  /** The game said that the replying Zoi is younger than a Young Adult. */
  young?: boolean;
  /** The number, 1 to 3, of a Try again of one reply. */
  reroll?: number;
  temperature?: number;
  /** The exchange's try number, for the log. */
  attempt?: number;
  /** Set by a re-ask: the step of the thinking ladder to use. */
  effortStep?: number;
  /** Set by a re-ask: thinking cut the first answer off. */
  cutRetry?: 1;
}

export const tagOf = (opts: ChatOptions): string => opts.tag || 'ai';

/** The brain's messages are not checked by our compiler: their content may be missing, or no text. */
export const contentOf = (message: ChatMessage): string => String(message.content ?? '');

export const hasSideRole = ({ role }: ChatOptions): boolean => role === 'summary' || role === 'decision';
