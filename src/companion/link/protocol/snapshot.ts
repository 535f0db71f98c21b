/** What the game tells the phone app of its state. Both ends of the link compile against these types. */
import type { ChatBrain, TalkSummary } from '../../../core/brain/chat';
import type { MemoryBrain, MemoryRecord, Opinion, ProfileCard } from '../../../core/brain/memory';
import type { Looks, Traits } from '../../../core/brain/voice';
import type { Conversation } from '../../../core/records/conversation';
import type { MemoryLength, Settings } from '../../../core/records/settings-record';
import type { TalkMessage, Tries } from '../../../core/records/talk';
import type { SessionPush } from '../../../core/session';
import type { CallRecord, VoiceBlock } from './calls';

/** What a member of the brain answers, once it has. */
export type Told<Member> = Member extends (...args: never[]) => infer Answer ? Awaited<Answer> : never;

export interface TalkPart {
  chats: TalkSummary[];
  unread: boolean;
  historyLength: number;
  history?: TalkMessage[];
  typing?: boolean;
  /** The newest reply, while it may be tried again, and the player's text that it answered. */
  reroll?: Tries & { id: string };
}

/** All that the played Zoi keeps about one person. */
export interface PersonMemory {
  nickname: string;
  opinion: Opinion | null;
  notes: string;
  savedBy: string;
  mem: MemoryRecord | null;
}

export interface MemoryPart {
  people: Record<string, PersonMemory>;
  profiles: Record<string, ProfileCard>;
  savedContacts: string[];
  lengths: Record<MemoryLength, number>;
  cost: Record<string, Told<MemoryBrain['cost']>>;
}

/** The parts that the phone keeps. Each replaces its copy whole. */
export interface KeptParts {
  session: SessionPush & { place?: string };
  /** The plain settings only. */
  cfg: Settings;
  /** By pair key. */
  threads: Record<string, Conversation>;
  talk: TalkPart;
  memory: MemoryPart;
  feelings: Record<string, Told<ChatBrain['feelingsData']>>;
  gameMem: Record<string, Told<ChatBrain['gameMemories']>>;
  people: { young: Record<string, boolean>; gone: Record<string, string> };
  traits: Record<string, Traits | null>;
  looks: Record<string, Looks>;
  /** In the order to show. */
  calls?: CallRecord[];
  voice?: VoiceBlock;
  /** What this game can answer. */
  caps?: { calendar?: boolean; knows?: boolean; memAnyZoi?: boolean };
  aiReady?: boolean;
}

export interface ServiceStatus {
  /** "maint", "down" and "slow" have a banner. */
  cloud?: string;
  /** Seconds until the message limit resets. */
  limit?: number;
  strikesOff?: boolean;
  keyBanner?: { id: string; text: string; tone?: string; pri?: number; ms?: number }[];
}

/** A part that is absent leaves the phone's copy as it was. */
export interface Snapshot extends Partial<KeptParts> {
  /** When the game last copied its portraits. */
  portraitsAt?: number;
  /** By Zoi id, the fingerprint of the photo that the player chose. */
  photos?: Record<string, string>;
  /** The fingerprint of the service key. */
  keyTag?: string;
  status?: ServiceStatus;
}

/** What the game sends unasked. */
export type Push =
  | { type: 'snapshot'; data: Snapshot }
  | { type: 'typing'; scope: 'talk'; on: boolean }
  | { type: 'typing'; scope: 'dm'; writing: Record<string, string> };
