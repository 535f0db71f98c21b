/** The records that pass between the Talk brain and the code that builds and reads a reply. */

/** A Zoi as the game has them now. Empty for one the world has not loaded. */
export interface LiveReadout {
  /** Job, age, marriage: what stays the same from turn to turn. */
  who?: string;
  /** Activity, place and mood, a line each. */
  now?: string;
  asleep?: boolean;
}

/** What code found in a run of texts. */
export interface Hostility {
  threat: boolean;
  cruel: boolean;
  score: number;
}

export type KinState = 'kin' | 'none' | 'unknown';

/** "none": nothing stands in the way. "off": the player closed it. "pref": the game's preference rules it out. */
export type RomanceState = KinState | 'off' | 'pref';

/** Who in the chat is young or of unread age: "You" for the answering Zoi, else a first name. */
export interface AgeLists {
  young: string[];
  unknown: string[];
}

/** A Zoi's partner and family. The screens only ask whether there are any, and hand the record back. */
export interface Ties {
  partner?: string | null;
  family?: string | readonly unknown[] | null;
  [more: string]: unknown;
}

/** The three topics are undefined when nothing chose among them: then all are wanted. */
export interface GroundingOptions {
  v2: boolean;
  weather?: boolean;
  birthday?: boolean;
  family?: boolean;
}

/** Somebody who blocked the texter, and with whom the answering Zoi could put in a good word. */
export interface Blocker {
  id: string;
  /** Their first name. */
  name: string;
  why?: string;
}

/**
 * Which fields the reply is offered. All but `other`, `mood` and `bond` follow the newest texts or a roll of
 * the dice, and the rules stand in the system message: wording that varies with them cannot be reused by a
 * provider from one turn to the next. The same holds for the grounding topics.
 */
export interface ReplyRuleOptions {
  other: string;
  act: boolean;
  mood: boolean;
  save: boolean;
  about: boolean;
  texterMood: boolean;
  bond: boolean;
  block: boolean;
  plead: Blocker[];
  call: boolean;
  react: boolean;
  replyTo: boolean;
  /** Code has decided that the Zoi answers. */
  answer: boolean;
}

/** A game action in the brain's own terms; the screens only hand it back. */
export type ActTags = object;

export interface ActOutcome {
  why?: string;
}

export interface ActTexts {
  /** The sentence for the Zoi's next answer. */
  prompt: string;
  /** The grey line for the chat. */
  note: string;
  why: string;
  /** No line goes into the chat. */
  quiet?: boolean;
}

/** How the brain tells a chat what became of an action. */
export interface ActReport {
  cause: string;
  done(tags: ActTags, outcome?: ActOutcome | null): void;
  failed(tags: ActTags, outcome?: ActOutcome | null): void;
}

export interface AgreeOptions {
  /** First names: the answering Zoi's and the texter's. */
  name: string;
  other: string;
  young: boolean;
  force?: boolean;
}

/** Texts that may ask the answering Zoi (`doer`) to do something. */
export interface SuggestionAsk {
  doer: string;
  asker: string;
  askerName: string;
  texts: string[];
  /** The chat's last texts, of both sides. */
  recent: string[];
  /** The same for the same newest text, so that a new try gets the same verdict. */
  key: string;
}

/** Code's decision on a suggestion. */
export interface Verdict {
  yes?: boolean;
  tags?: ActTags | null;
  /** What the reply is told to go along with. */
  line?: string;
  /** Not one that code decides: the reply's own words are checked for an agreement. */
  other?: boolean;
}
