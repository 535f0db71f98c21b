import type { Nudges, ReplyExtras } from '../../../chatkit/model/extras';
import type { ActTags, AgreeOptions } from '../../../core/brain/reply';
import type { CodeRead, GoodWord } from '../../../core/brain/social';
import type { Tier, TurnPlan } from '../../../core/brain/voice';
import type { Conversation, TapbackKind, TreatFact } from '../../../core/records/conversation';
import type { Settings } from '../../../core/records/settings-record';
import type { PleaCandidate } from '../../social/blocks/good-words';
import type { EarlierTries } from '../reply-context';

/** No request was made: the Zoi sleeps, or has blocked the texter meanwhile. */
export interface Unasked {
  asleep: true;
  blocked?: boolean;
}

/** The model's raw answer, with what its reply context allowed. */
export interface Answered {
  asleep?: false;
  text: string;
  nums: Record<number, string | undefined>;
  bond: boolean;
  canBlock: boolean;
  canCall: boolean;
  canAct: boolean;
  plead: PleaCandidate[];
  codeRead?: CodeRead | null;
  treatFact?: TreatFact | null;
  actNote: string;
  turn?: TurnPlan | null;
  tier: Tier | '';
  openedUsed: boolean;
  /** For a text the Zoi starts on their own: what they may truthfully bring up. */
  first?: { known: string; recent: boolean };
}

export type RequestOutcome = Unasked | Answered;

/** What the reading needs to know of its exchange. */
export interface ReadingFor {
  conv: Conversation;
  sender: string;
  responder: string;
  /** Why the exchange began; "proactive" and "unblock" are read in ways of their own. */
  why: string;
  /** Empty for an answer. */
  event: string;
  /** The request answered the messages before this one. */
  upto: number;
  rr: EarlierTries | null;
  cfg: Readonly<Settings>;
  /** Code has already decided a suggestion in the texts. */
  suggested: boolean;
  /** The texter's texts since the Zoi's last, and the options of the check whether the reply agreed to them. */
  asked: string[];
  askOpts: AgreeOptions;
}

/** The texts as the Zoi sends them, and what the reply decided. */
export interface DmReply {
  /** "skip": nothing was asked, or an unblock decision keeps the block. */
  status: 'reply' | 'read' | 'unread' | 'skip';
  texts: string[];
  thought?: string;
  asleep?: boolean;
  react?: TapbackKind | null;
  /** The text that the first one shown quotes. */
  replyId?: string | null;
  feel?: string | null;
  bond?: Nudges | null;
  tone?: string | null;
  about?: { who: string; bond: Nudges } | null;
  /** A mood for the texter. */
  theirs?: { mood: string; level?: number; moodlet: string; title: string };
  /** The reason for a block, which may be empty; null when they do not block. */
  block?: string | null;
  goodWord?: GoodWord;
  call?: boolean | null;
  do?: string | null;
  save?: string | null;
  /** The Zoi's own mood. */
  mood?: string;
  level?: number;
  moodlet?: string;
  moodTitle?: string;
  /** The action that the reply agreed to in words, still being looked for. */
  agree?: Promise<ActTags | null | undefined> | null;
}

/** One answer on its way through the steps of the reading, each of which completes `reply`. */
export interface Reading {
  readonly outcome: Answered;
  readonly exchange: ReadingFor;
  readonly extras: ReplyExtras;
  readonly reply: DmReply;
}
