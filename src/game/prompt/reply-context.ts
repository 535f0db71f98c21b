import type { PromptSections, ReplyFields } from '../../chatkit/model/fields';
import type { KinState, RomanceState, Ties } from '../../core/brain/reply';
import type { CodeRead } from '../../core/brain/social';
import type { Moments, Tier, TurnPlan } from '../../core/brain/voice';
import type { Block, Message, OwedReply, TreatFact } from '../../core/records/conversation';
import type { PleaCandidate } from '../social/blocks/good-words';

/** How many texts a history holds when the memory module does not say. */
export const DEFAULT_KEEP = 16;

/** The status of the reply that the chat still owed when the exchange began. */
export type Prior = OwedReply['status'] | null;

/** What an unblock decision is told. */
export type UnblockAsk = NonNullable<Block['ask']>;

/** What a prompt and a reading need to know of a Try again. */
export interface EarlierTries {
  /** The words of each earlier try, oldest first. */
  tried: readonly string[];
  /** The texts of the reply just taken out. */
  texts: readonly string[];
}

/** What the answering Zoi knows. A text is empty, and a list too, when there is nothing to say. */
interface Knowledge {
  /** The two full names: the answering Zoi's and the other's. */
  name: string;
  other: string;
  otherPro: string;
  /** Steady from turn to turn, so they may stand in the system message. */
  facts: string[];
  /** These change, and go with the newest texts. */
  factsNow: string[];
  /** The live readout, whole and in its steady and its changing half. */
  live: string;
  liveWho: string;
  liveNow: string;
  asleep: boolean;
  looks: string[];
  personality: string;
  ownFacts: string;
  otherFacts: string;
  /** How they text. */
  voice: string;
  moments: Moments | null;
  selfFacts: string;
  /** The name under which they saved the other. */
  nickname: string;
  /** The memory block, whole and in its steady and its changing half. */
  memory: string;
  memorySteady: string;
  memNow: string;
  /** About the people named in the last texts. */
  named: string;
  otherFeelings: string;
  together: boolean;
  gameMem: string;
  knows: string;
  opinion: string;
  opinionWhen: string;
  /** The player's notes on the pair. */
  notes: string;
  /** Whether what they last said they would do happened. */
  actNote: string;
}

/** What the two are to each other. */
export interface Standing {
  tier: Tier | '';
  kinState: KinState;
  /** The kin word; empty when they are not family. */
  kin: string;
  romanceState: RomanceState;
  ties: Ties;
  /** Either is young, or an age could not be read. */
  young: boolean;
  /** The content rules for their ages. */
  content: string;
  /** Only between two Ruza. `romanceOff`: closed for a reason that the prompt may state. */
  romanceOpen?: boolean;
  romanceOff?: boolean;
}

/** What kind of request this is, and what its reply may do. */
export interface Brief {
  /** The event behind a text that the Zoi starts; empty for a reply. */
  initiate: string;
  unblock: UnblockAsk | null;
  prior: Prior;
  style: string;
  /** The history: at most `keep` texts, none before message `from`. */
  keep: number;
  from: number;
  turn: TurnPlan | null;
  /** The player lets Ruza act on what they text. */
  act: boolean;
  canAct: boolean;
  canMood: boolean;
  canSave: boolean;
  canBlock: boolean;
  canCall: boolean;
  bond: boolean;
  /** Chosen for replies only; absent means all on. */
  sections?: PromptSections;
  fields?: ReplyFields;
}

/** What code found in the texts, so that the model is handed facts instead of questions. */
interface Findings {
  plead: PleaCandidate[];
  askedNote: string;
  pleadNote: string;
  codeRead?: CodeRead;
  treatNote: string;
  treatFact?: TreatFact | null;
}

/** Added by the exchange before it builds the messages. */
interface ExchangeFields {
  /** The messages as they stood when the burst closed, and their count. */
  history?: readonly Message[];
  upto?: number;
  reroll?: EarlierTries | null;
  /** A text the Zoi starts on their own, and whether it is about a plan. */
  proactive?: boolean;
  plan?: boolean;
  suggestNote?: string;
  /** The Zoi's last texts, not to be said again. */
  said?: string[];
}

interface CallFields {
  onCall?: boolean;
  /** "in": the answering Zoi rang. */
  callDir?: 'in' | 'out';
  /** They have spoken on this call. */
  callOn?: boolean;
  callReason?: string;
  /** They are deciding whether to ring, for one of these reasons. */
  callDecision?: boolean;
  callReasons?: string;
}

/** Left by building the messages. */
interface MessageFields {
  /** Tapbacks and quoted older texts. */
  extras?: string;
  /** Message ids by the number shown as "[#n]". */
  nums?: Record<number, string | undefined>;
  /** The present part of the day, when the chat still shows an earlier one. */
  moved?: string;
  /** The request tells the Zoi why they texted first. */
  openedUsed?: boolean;
}

/** Everything one request is written from. Made afresh each time, the caller's, never stored. */
export interface ReplyContext
  extends Knowledge,
    Standing,
    Brief,
    Findings,
    ExchangeFields,
    CallFields,
    MessageFields {}
