import type { Conversation } from '../records/conversation';
import type { MemoryLength, Settings } from '../records/settings-record';
import type { GameClock } from '../session';
import type { Later } from './later';

/** The moment at which something was remembered or felt. */
export interface When {
  /** The running day number. */
  day?: number;
  /** "HH:MM". */
  t?: string;
  wd?: string;
  weather?: string;
  season?: string;
}

/** The sizes of a request's parts, in characters; `texts` is a count. */
export interface Cost {
  memory: number;
  recent: number;
  texts: number;
  other: number;
}

export interface MemoryItem {
  t: string;
  pinned?: boolean;
  /** Older memories say when in words, such as "Tuesday 21:15". */
  day?: string;
  when?: When;
}

/** What one Zoi remembers of one person. It is the brain's live record: edit it in place, then `save`. */
export interface MemoryRecord {
  summary: string;
  items: MemoryItem[];
  updated?: number;
  /** By pair key: how many messages of that chat, from its front, are folded into this memory. */
  upto?: Record<string, number>;
}

export interface Opinion {
  t: string;
  by?: string;
  when?: When;
}

export interface Heard {
  t: string;
  /** They saw it themselves. */
  seen?: boolean;
  /** The Zoi in whose chat it was heard, or "talk" for the player's. */
  about: string;
  when?: string;
}

/** A titled text on a card: `t` is the title, `v` the text. */
export interface ProfileSection {
  id: string;
  t: string;
  v: string;
}

export type ProfileText = 'looks' | 'personality' | 'facts' | 'secrets' | 'samples';

export interface ProfilePatch extends Partial<Record<ProfileText, string>> {
  /** By id: what changes of that section; null removes it. */
  sections?: Record<string, { t?: string; v?: string } | null>;
  /** By Zoi id: true stops linking their name, false links it again. */
  unlinked?: Record<string, boolean>;
}

/** What the player wrote about one person. Every played Zoi shares it. */
export interface ProfileCard extends Partial<Record<ProfileText, string>> {
  sections?: ProfileSection[];
  unlinked?: unknown;
  [field: string]: unknown;
}

export interface MemoryBrain {
  LENGTHS?: Record<MemoryLength, number>;
  setClock?(clock: () => Readonly<GameClock> | null): void;
  save?(): void;

  // Memories
  mem(owner: string, about: string, create: boolean): MemoryRecord | null;
  memList?(owner: string): { about: string; m: MemoryRecord & { opinion?: Opinion | null } }[];
  addItem?(
    owner: string,
    about: string,
    text: string,
    options?: { pinned?: boolean; day?: string; auto?: boolean },
  ): void;
  forget?(owner: string, about: string): Later<unknown>;
  forgetAll?(): Later<unknown>;
  cost?(key: string): Cost | null;

  // Folding old texts into memories
  start?(owner: string, about: string, key: string, count?: number): number;
  isFolding?(key: string): boolean;
  maybeFoldConv?(
    conv: Conversation,
    key: string,
    names: Record<string, string>,
    cfg: Readonly<Settings> | null,
    force: boolean,
    day: string,
  ): Later<boolean>;

  // Cards and numbers
  profile?(id: string): ProfileCard;
  saveProfile?(id: string, patch: ProfilePatch): void;
  nickname?(owner: string, about: string): string;
  setNickname?(owner: string, about: string, value: string): void;
  notes?(owner: string, about: string): string;
  setNotes?(owner: string, about: string, value: string): void;
  opinion?(owner: string, about: string): Opinion | null;
  /** True only when the stored opinion really changed. */
  setOpinion?(owner: string, about: string, text: string, by: string): boolean;
  savedContacts?(owner: string): string[];
  savedBy?(owner: string, id: string): string;
  saveContact(owner: string, id: string, by: string): boolean;
  removeContact?(owner: string, id: string): void;
  unsaveContact?(owner: string, id: string): void;

  // What a reply is built from
  /** The personality text used for this Zoi. */
  manner?(id: string): string;
  backstory?(id: string): string;
  cardText?(id: string): string;
  /** The memory block; with `steady`, only what stays the same from turn to turn. */
  promptBlock?(owner: string, about: string, name: string, steady?: boolean): string;
  nowLine?(steady: boolean): string;
  opinionWhen?(opinion: Opinion): string;
  /** How many texts a request's history holds. */
  span?(cfg: Readonly<Settings>): number;
  heardAbout?(owner: string, names: string[], other: string): Heard[];
  noteCost?(key: string, cost: Cost): void;
}
