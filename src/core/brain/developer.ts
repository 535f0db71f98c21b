/** What the brain offers a developer copy. */
import type { Settings } from '../records/settings-record';

/** A made-up Talk chat and the player's new text. */
export interface TalkProbe {
  history?: { role: string; content: string }[];
  text: string;
}

export interface PromptEdits {
  /** From the first text up to the second. */
  cut?: [from: string, to: string][];
  swap?: [find: string, put: string][];
}

/** A command that has a test prompt built. */
export interface BuildRequest extends PromptEdits {
  /** Who writes, and who reads. */
  from?: string | number;
  to?: string | number;
  lines?: { from?: string | number; text: string }[];
  /** "talk", "initiate", "plan" or "call"; anything else is a direct message. */
  route?: string;
  talk?: boolean;
  reason?: string;
  /** "out" for a call that the writer makes. */
  dir?: string;
  /** The build reads the treatment's probe bag. */
  treat?: boolean;
  full?: boolean;
  all?: boolean;
  from0?: number;
  to0?: number;
  model?: string;
  temperature?: number;
}

export interface TalkRequest {
  cfg: Readonly<Settings>;
  knows: string;
  young: boolean;
  messages: { role: 'system' | 'user' | 'assistant'; content: string }[];
  schema?: { name: string; schema: object } | null;
  route?: string;
  maxTokens?: number;
}

/** The Talk brain's developer calls. */
export interface ChatTools {
  /** Gives a sentence for the status line. */
  devTalkFirst?(): string;
  /** These two give true when they acted. */
  devTalkBlock?(id: string, on: boolean): boolean;
  devTalkReconsider?(id: string): boolean;
  devProbe?(
    probe: TalkProbe,
  ): Promise<{ reply?: string[]; thought?: string[]; error?: string; timedOut?: boolean } | null>;
  talkProbe?(request: BuildRequest): Promise<TalkRequest>;
}

export type KnowsTool = Record<
  'plant' | 'ask' | 'decide' | 'hop' | 'age' | 'belief' | 'run',
  (record: object) => unknown
> & {
  prompt(request: BuildRequest): Promise<{ route: string; chars: number; last: string }>;
  caps(): unknown;
  drop(): unknown;
};

export interface KnowsTestBrain {
  create(hooks: object): KnowsTool;
}
