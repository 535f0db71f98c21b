import { shownCount } from '../../conversations/shown';
import { msSince } from '../../core/basics/numbers';
import type { Conversation } from '../../core/records/conversation';
import type { PendingTry } from './held-form';

/** Who is being answered, who answers, and in which record. An exchange knows its own claim by identity. */
export interface Claim {
  readonly conv: Conversation;
  readonly sender: string;
  readonly responder: string;
  /** The AI has failed. Until it answers after all, the responder writes nothing. */
  retrying?: boolean;
}

/** The walk's handle; while the start's checks run, one that does nothing. */
interface Running {
  cancel(): void;
  absorb?(): boolean;
  hold?(): void;
}

type Draft =
  /** The first text as far as the model has streamed it. */
  | { live: string }
  /** A whole text: `got` of its `ms` of typing had passed at the real time `at`. */
  | { t: string; ms: number; got: number; at: number };

export interface ExchangeOutcome {
  status: 'dropped' | 'busy' | 'reply' | 'read' | 'unread' | 'skip' | 'failed' | 'superseded' | 'setup';
  /** How many of the responder's texts were shown. */
  shown: number;
  why?: 'too young' | 'played' | 'dropped' | 'blocked' | 'jail' | 'gone' | 'no AI' | 'stopped';
  asleep?: boolean;
}

export type Waiter = (outcome: ExchangeOutcome) => void;

/** What says that a chat is in use. Only the transitions below change it. */
interface Activity {
  running?: Running;
  /** It outlives its exchange until the next start; an exchange that finds it gone or replaced stops. */
  claim?: Claim;
  /** Texts came in meanwhile: another exchange follows this one. */
  again?: boolean;
  /** An action the answering Zoi agreed to is on its way, and the next answer waits for it. */
  actHold?: boolean;
  typing?: boolean;
  /** The dots went for a pause only, and ease out. */
  typingFade?: boolean;
}

/** What the parts of an exchange keep here, each its own field. A stop from outside takes only the draft. */
interface Kept {
  draft?: Draft;
  /** A Try again, until its exchange takes it. */
  pendingTry?: PendingTry;
  /** The newest reply is being read for a plan, since this real time. */
  planRead?: { at: number };
  /** Who waits for the end of the running exchange. */
  waiter?: Waiter;
}

type ChatState = Readonly<Activity> & Kept;

const chats = new Map<string, Activity & Kept>();

function recordOf(key: string): Activity & Kept {
  const chat = chats.get(key) ?? {};
  chats.set(key, chat);
  return chat;
}

function forget(key: string, ...fields: (keyof ChatState)[]): void {
  for (const field of fields) delete recordOf(key)[field];
}

/** The state of one chat, by pair key. It lives in memory only. */
export const chatOf: (key: string) => ChatState = recordOf;

export const chatKeys = (): string[] => [...chats.keys()];

export const isBusy = (key: string): boolean => Boolean(chatOf(key).running || chatOf(key).actHold);

const PLAN_READ_WAIT_MS = 60_000;

/** Nothing is on its way in this chat, not even the reading of its newest reply for a plan. */
export function isIdle(key: string): boolean {
  const { again, typing, planRead } = chatOf(key);
  const readingPlans = planRead && msSince(planRead.at) < PLAN_READ_WAIT_MS;
  return !(isBusy(key) || again || typing || readingPlans);
}

/** Whether an answer is being written as that Zoi in this chat right now. */
export function isAnswering(key: string, zoi: string | null): boolean {
  const { claim } = chatOf(key);
  return isBusy(key) && claim?.responder === zoi && !claim.retrying;
}

export function claimChat(key: string, claim: Claim): Claim {
  Object.assign(recordOf(key), { claim, running: { cancel() {} } });
  return claim;
}

export function startWalk(key: string, handle: Running): void {
  recordOf(key).running = handle;
}

export const releaseChat = (key: string): void => forget(key, 'running', 'draft');

export function setAgain(key: string, again: boolean): void {
  recordOf(key).again = again;
}

export function setActHold(key: string, on: boolean): void {
  recordOf(key).actHold = on;
}

export function setTyping(key: string, on: boolean, pause = false): void {
  Object.assign(recordOf(key), { typing: on, typingFade: !on && pause });
}

/** After a stop from outside. Without its claim, a start that is still in its checks goes no further. */
export const dropActivity = (key: string): void =>
  forget(key, 'running', 'draft', 'again', 'typing', 'actHold', 'claim');

/** The chat itself is gone. */
export function dropChat(key: string): void {
  dropActivity(key);
  forget(key, 'typingFade');
  shownCount.delete(key);
}
