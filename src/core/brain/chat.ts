import type { Settings } from '../settings-record';

/** The brain answers with a value or with a promise of it, as it likes. */
export type Later<T> = T | Promise<T>;

export interface TalkSummary {
  who: string | number;
  last?: { role: string; content: string } | null;
}

export interface Feelings {
  mood?: string;
}

/** Talk, the shared settings, and what the brain reads of a Zoi in the game. */
export interface ChatBrain {
  getCfg(): Settings;
  /** Each key of the patch replaces the record's value, visibly at once. */
  update(patch: Partial<Settings>): void;
  settingsRead?(): boolean;
  keysPending?(): boolean;
  restoredFromBackup?(): boolean;

  // Talk
  setOwner?(id: string): void;
  unread?(): boolean;
  unreadCount?(): number;
  historyLength?(): number;
  talkChats?(): Promise<TalkSummary[]>;
  onShow?(): void;
  scrollToMsg?(id: string): void;
  clearTalk?(who: string): Later<unknown>;
  foldTalk?(all: boolean): Later<boolean>;
  foldAllTalk?(): Promise<number>;
  heardMove?(move: unknown): void;

  // Profile cards
  feelingsData?(id: string | number): Promise<Feelings | null>;
  bondGet?(id: string): Promise<Record<string, unknown> | null>;
  bondSet?(id: string, key: string, custom?: unknown): Later<{ ok: boolean }>;
  bondEdit?(id: string, edit: unknown): Later<{ ok: boolean }>;
  bondReset?(who: string | null): Later<{ ok: boolean; count: number }>;
  gameMemories?(id: string, other?: string): Promise<{ text: string; data?: unknown } | null>;

  // What a reply is built from

  // What a reply sets off
}
