import type { GameClock } from '../../session';
import type { Later } from '../later';
import type { Maker, Ticking } from './maker';

type Id = string | number | null | undefined;

/** Something that Ruza did, as far as the screens read it. */
export interface NewsItem {
  key?: string;
  kind?: string;
  romance?: boolean;
  actor?: Id;
  target?: Id;
  teller?: Id;
  with?: Id[];
  about?: Id[];
  learnedBy?: { zoi?: Id }[];
  /** Known from before, and so no news. */
  old?: boolean;
  /** Made by a developer's tool. */
  probe?: boolean;
  found?: { day?: number };
  /** By Zoi id. `how` is "saw", "told", "gossip", "rumour" or another word. */
  knows?: Record<string, { how?: string; forgotten?: boolean } | undefined>;
}

export type AgeWord = 'unknown' | 'child' | 'lowteen' | 'highteen' | 'adult';

/** The record of what Ruza did and who knows of it. */
export interface NewsRecord {
  setClock?(clock: () => Readonly<GameClock> | null): void;
  setAges?(ageOf: (id: string) => AgeWord): void;
  setTies?(tieOf: (a: string, b: string) => string): void;
  setNames?(nameOf: (id: string) => string): void;
  setRoster?(everyone: () => string[]): void;
  /** Gives the filed item's id, or nothing for one that it refuses. */
  record?(item: NewsItem, after?: (filed: NewsItem | undefined) => void): unknown;
  get?(id: unknown): NewsItem | undefined;
  /** Newest first. */
  list?(): NewsItem[];
  isRomance?(kind: string | undefined): boolean;
  sentenceOf?(item: NewsItem): string;
  classify?: unknown;
}

/** How any two Ruza stand, read on demand. */
export interface TiesBrain {
  /** Empty while unread. */
  tie?(a: string, b: string): string;
  /** Reads the ties of these Ruza; true when anything new was read. */
  warm?(ids: string[]): Later<boolean>;
  clear?(): void;
}

/** What Ruza do about the news they hold. */
export interface NewsActions extends Ticking {
  touch?(): void;
  believeNow?(id: string, item: NewsItem, options: { how: string }): string;
  believeFrom?(id: string, item: NewsItem, options: unknown): string;
  /** `also` holds the key of each item that the Zoi means to pass on to the other. */
  promptOpts?(id: string, other: string): { also?: Record<string, unknown> } | null;
}

/** One text in which a Zoi reacts to a milestone. */
export interface Reaction {
  /** Whom the text is for, and who writes it. */
  me: string;
  speaker: string;
  types: string[];
  scope?: string;
  big?: boolean;
  /** What happened, from the speaker's side. */
  why: string;
  style?: string;
  /** False once the hub has given up on this try and sent a later one. */
  isCurrent?(): boolean;
}

export interface ReactionOutput {
  /** "go", "wait", or "drop:" and a reason. */
  ready(plan: Reaction): string;
  send(plan: Reaction): Promise<{ status: string; shown: number }>;
}

/** What the hub can ask of the screens. */
export interface ReactionHooks {
  contacts(): { id: string; kind: string; label: string }[];
  pollIds(): string[];
  nameOf(id: string): Promise<string>;
  young(id: string): boolean;
  stage(id: string): string;
  gone(id: string): boolean;
  whoDied(id: string): Promise<string>;
  tie(reader: string, other: string): Promise<string>;
  stageWord(stat: string, level: number): Promise<string>;
  gameMin(): number | null;
  dev(): boolean;
  log: unknown;
}

/** Decides who reacts to which milestone, and when. */
export interface ReactionsHub {
  use(hooks: ReactionHooks): void;
  output(name: 'dm', output: ReactionOutput): void;
  onSeen?(item: NewsItem, who: { witnesses: string[]; hearers: string[] }): void;
  /** A skill in which the Zoi lately reached a big level; `lately` marks it as brought up. */
  latelySkill?(id: string): string;
  lately?(id: string, broughtUp: true): unknown;
  describe?(): string;
}

export interface ReactionsBrain {
  /** By the id of a cause, a row whose second field is a phrase about the Zoi. */
  MS?: Record<string, readonly unknown[] | undefined>;
  hub?: ReactionsHub;
  msType?(id: string): string;
}

export interface NewsModules {
  HalcyraTies: TiesBrain;
  HalcyraReactions: ReactionsBrain;
  HalcyraSnoop: Partial<Maker<Ticking>>;
  HalcyraNewsDeeds: Maker<Ticking>;
  HalcyraGossip: Partial<Maker<{ tickText?(): unknown }>> & {
    /** `to` now knows that news from `from`. */
    told?(from: string, to: string, key: string): void;
  };
  HalcyraNewsCatch: Maker<Ticking>;
  HalcyraNewsTruth: Maker<Ticking>;
  /** By interaction bag. */
  HalcyraNewsMoves: { m?: Record<string, unknown> };
}
