import type { Refusal } from '../ai/refusals';
import { NO_KEY_NEEDED } from '../brain/settings/secrets';

const KEY_START = 'sk-sandbox-';
export const STRIKE_LIMIT = 3;

/** How things stand with the service and with its one member. */
export const usualConditions = () => ({
  health: 'ok' as 'ok' | 'down' | 'maint',
  /** No seat is free, so whoever signs in waits in line. */
  full: false,
  member: true,
  tier: 'cloud',
  strikes: 0,
  overLimit: false,
  /** The key is turned off, for no strike. */
  paused: false,
  /** The key was replaced elsewhere, and still works for some days. */
  lastDays: false,
});

export type Conditions = ReturnType<typeof usualConditions>;

export interface SignIn {
  code: string;
  token: string;
  stage: 'pending' | 'approved' | 'delivered';
}

export interface Deletion {
  /** The service answers about a request only to the key that made it. */
  key: string;
  status: 'pending' | 'declined' | 'cancelled' | 'failed' | 'deleted';
  request_id: number;
  scope: string;
  created: string;
  decline_reason?: string;
}

export interface Asked {
  method: string;
  /** With its query. */
  path: string;
  key: string;
  client: string;
  body: string;
  at: number;
}

/** An answer in place of the usual one. Without a status the usual one comes, after the wait. */
export type Scripted = Partial<Refusal> & { waitMs?: number; hangUp?: boolean };

/** Everything that the service remembers. It lasts as long as its server. */
export const newBooks = () => ({
  ...usualConditions(),
  /** The member's key: the one last issued or used. */
  key: NO_KEY_NEEDED,
  /** Why each ended key no longer works. */
  ended: new Map<string, string>(),
  signIns: [] as SignIn[],
  deletion: null as Deletion | null,
  /** When each message was counted. */
  messages: [] as number[],
  scripted: new Map<string, Scripted[]>(),
  asked: [] as Asked[],
});

export type Books = ReturnType<typeof newBooks>;

/** A browser keeps its key for longer than a server runs, so any key of the sandbox's own making is known. */
export const isKnown = (key: string): boolean => key === NO_KEY_NEEDED || key.startsWith(KEY_START);

export const isTurnedOff = ({ paused, strikes }: Books): boolean => paused || strikes >= STRIKE_LIMIT;

/** A new key ends the older one. The built-in key is spared, so that there is always a way back to it. */
export function issueKey(books: Books): string {
  if (books.key !== NO_KEY_NEEDED && !books.ended.has(books.key)) books.ended.set(books.key, 'replaced');
  Object.assign(books, { key: KEY_START + crypto.randomUUID(), lastDays: false });
  return books.key;
}
