import type { Ask } from '../commands';
import type { Block, Conversation } from '../records/conversation';
import type { Later } from './later';
import type { Knowledge } from './news';
import type { PromptText } from './prompts';
import type { Hostility } from './reply';
import type { Maker } from './town/maker';
import type { NewsActions, NewsRecord } from './town/news';
import type { VoiceBrain } from './voice';

/** A Zoi's leanings in a block or a good word, in the brain's own terms. */
export type Dials = Record<string, unknown>;

/** What code read from a chat's newest texts. */
export interface CodeRead {
  burst: string[];
  /** The answering Zoi's last texts since the chat's last block or unblock. */
  mine: string[];
  dials: Dials;
  friendship: number;
  romance: number;
  family: boolean;
  /** How often the answering Zoi has blocked in this chat. */
  times: number;
  /** What the way they were treated lately adds to the chance of a block. */
  extra?: unknown;
}

/** Reads texts without a model. */
export interface TextReadBrain {
  /** Code can read the language of these texts. */
  readable?(burst: string[], own: string[]): boolean;
  askedGoodWord?(text: string, names: string[]): { asked: boolean; name?: string } | null;
  trouble?(burst: string[], mine: string[]): boolean;
  /** Nothing when the Zoi does not block. */
  blockDecision?(
    read: CodeRead & { tone: string | null },
  ): { why: string; chance?: number; score?: number } | null | undefined;
  blockChance?(score: number, read: Partial<CodeRead>): number;
  hostility?(texts: string[]): Hostility;
  stopIgnored?(mine: string[], burst: string[]): boolean;
  /** "yes" when the texts agree. */
  answer?(texts: string[]): string;
}

export type KnowsOptions = Record<string, unknown>;

export interface NewsBrain extends Knowledge, NewsRecord {
  /** An item that the Zoi means to tell contains "pass this on". */
  knowsFor?(id: string, about: string[], count: number, options?: KnowsOptions): string[];
}

export interface AskedOptions {
  /** First names that a text can be asking about. */
  names: string[];
  /** The two who are chatting. */
  skip: string[];
  /** Texts that count as known already. */
  docs: string[];
  probe: boolean;
}

export interface AskedAnswer {
  /** The kind of answer: its wording is the prompt text "dm.asked." and this. */
  line: string;
  item?: string;
  person?: string;
  /** The texter has asked this before. */
  again?: boolean;
}

export interface NewsActBrain extends Partial<Maker<NewsActions>> {
  current?(): NewsActions | null;
  promptOpts?(id: string, other: string, said: string): KnowsOptions;
  /** Nothing when the text asks about nothing that code can answer. */
  asked?(
    id: string,
    asker: string,
    text: string,
    options: AskedOptions,
  ): Later<AskedAnswer | null | undefined>;
}

/** A friend has agreed to speak to a blocker. The names are first names. */
export interface GoodWord {
  blocker: string;
  blockerName: string;
  by: string;
  byName: string;
  said: string;
  /** The pair key of the chat that holds the block; empty for a block in Talk. */
  conv: string;
  /** The one who is blocked. */
  forName: string;
}

/** How close the blocker holds the speaker, and the blocker's leanings. */
export interface WordWeight {
  tier: string;
  lean: Dials;
}

interface WordSaid extends WordWeight {
  block: Block;
  by: string;
  name: string;
  said: string;
  day: number | null;
  times: number;
}

export interface GoodWordBrain {
  /** A word from that Zoi can still do something to the block. */
  room?(block: Block, by: string): boolean;
  weigh?(ask: Ask, voice: VoiceBrain | undefined, by: string, blocker: string): Later<WordWeight>;
  /** "none", "ended", or another word when it changed the block itself. */
  settle?(word: WordSaid): string;
  /** Puts a word on the waiting list, stamped with when it is due. */
  later?(list: GoodWord[], word: GoodWord, now: number): void;
  due?(list: GoodWord[], now: number, test: (word: GoodWord) => boolean): GoodWord | null | undefined;
  /** Somebody this close to a blocker can speak up. */
  canSpeak?(tier: string): boolean;
  leanOf?(voice: VoiceBrain | undefined, id: string): Later<Dials | null | undefined>;
  /** Game days until a blocker thinks again. */
  holdDays?(waitDays: number | null, times: number): number;
}

/** A Zoi warned the texter, and it went on. */
export interface KeptOn {
  mine: string[];
  burst: string[];
  hostility: Hostility | undefined;
  stopIgnored: boolean | undefined;
  friendship: number;
  romance: number;
  partner: boolean;
}

export interface Blocking {
  /** How often this Zoi has blocked in the chat. */
  times: number;
  dials: Dials;
}

export interface BlockHoldBrain {
  /** Code decides how long a block holds and when it ends; otherwise the AI is asked. */
  CODE_BLOCK_HOLD?: boolean;
  kindOf(why: string): string;
  holdDays(kind: string, blocker: Blocking): number;
  /** Moves the block's `nextDay` for a day of texts into it; false when it stays. */
  extend(block: Block, today: { day: number | null }): boolean;
  rollUnblock(kind: string, blocker: Blocking): boolean;
  unblockChance(kind: string, blocker: Blocking): number;
  /** Game days until the next look at a block that stays. */
  againDays(kind: string, blocker: Blocking): number;
  /** A reason to block, or the empty text. */
  keptRoll?(read: KeptOn): string;
  keptOn?(read: KeptOn): string;
  /** The block must not stand. */
  unfair?(reason: string, pair: { romance: number; partner: boolean }): boolean;
  /** The line for the first few game days after an unblock. */
  afterLine?(
    after: NonNullable<Conversation['after']>,
    options: { other: string; today: number | null; T: PromptText },
  ): string;
}
