/** The records of the direct messages, as the game save stores them and the phone app receives them. */

export type TapbackKind = 'love' | 'like' | 'dislike' | 'haha' | 'emph' | 'question';

/** A receipt only climbs this ladder, except that a retry returns "failed" to "sent". */
export type LadderReceipt = 'failed' | 'sent' | 'delivered' | 'read';
/** The text will never arrive. */
export type EndReceipt = 'gone' | 'blocked' | 'jailed';
/** "queued" is the phone app's: the text waits for the game. */
export type Receipt = LadderReceipt | EndReceipt | 'queued';

export type BondKind = 'Friendship' | 'Romance' | 'Business' | 'Family';

/** A signed whole step for each kind that is to move. */
export type BondChange = Partial<Record<BondKind, number>>;

export interface BondMove {
  kind: BondKind;
  d: number;
}

export interface TreatFact {
  kind: string;
  line: string;
  stance?: string;
  n?: number;
}

export interface Message {
  /** Missing on migrated messages until their chat is tidied. */
  id?: string;
  from: string;
  k: 'text' | 'thought' | 'note' | 'err';
  t: string;
  /** The game clock as "HH:MM". */
  time?: string;
  /** The game's running day number. */
  day?: number;
  rc?: Receipt;
  /** "wait": not with the AI yet; "out": its request is running. */
  aiStage?: 'wait' | 'out';
  /** The AI has answered this text, but nothing of the answer is in the chat yet. */
  replyDue?: boolean;
  /** Written by the AI for the answering Zoi. */
  ai?: boolean;
  replyTo?: string;
  /** Tapbacks by Zoi id. */
  rx?: Record<string, TapbackKind>;
  /** Remembered: a pinned memory for both Ruza. */
  mem?: boolean;
  /** The thought cloud shows open. */
  open?: boolean;
  /** Which Try again produced this reply, and the words of the earlier tries. */
  rr?: number;
  rrTried?: string[];
  /** What this reply used up, so that a Try again gets it again. */
  usedNote?: string;
  usedTreat?: TreatFact;
  /** The Zoi started this themselves. */
  first?: boolean;
  /** The reply did something that cannot be taken back. */
  noReroll?: boolean;
  planMade?: boolean;
  bondFx?: BondMove[];
  /** Try again changed the player's words. */
  edited?: boolean;
}

/** A reply that the other Zoi still owes, by choice. */
export interface OwedReply {
  status: 'unread' | 'read';
  sender: string;
  responder: string;
  hour: number | null;
  /** The game minute count. */
  gm: number | null;
  day: string;
  /** Real time of the last look. */
  at: number;
  tries: number;
  asleep: boolean;
}

export interface Block {
  by: string;
  day?: number;
  at?: number;
  why?: string;
  checkedDay?: number;
  nextDay?: number;
  /** The player's own block. */
  own?: boolean;
  kind?: string;
  /** In game days. */
  hold?: number;
  /** At the last look: the sum of the blocker's relationship values, and their latest memory of the other. */
  rel?: number;
  mem?: string;
  ask?: { since?: string; changes?: string };
  /** A block the other way round, layered under this one. */
  mine?: Block;
}

/** One per pair of Ruza, whichever of the two is played. */
export interface Conversation {
  /** The Zoi who made the record, then the other: not sorted. */
  ids: [string, string];
  names: Record<string, string>;
  portraits: Record<string, string>;
  /** Oldest first. */
  msgs: Message[];
  unread: Record<string, boolean>;
  /** Real time of the newest message. */
  last: number;
  wait?: OwedReply;
  /** The line under a text that found its reader dead. It stays, and says nothing of whether they are dead now. */
  gone?: string;
  block?: Block;
  blockTimes?: Record<string, number>;
  after?: { day: number; kind?: string; times?: number; by: string };
  /** Why a Zoi texted first; their next answer is told once. */
  opened?: { by: string; why: string; told?: boolean };
  /** How an action went, waiting for that Zoi's next answer. */
  actNote?: { who: string; text: string };
  lastTone?: string;
}
