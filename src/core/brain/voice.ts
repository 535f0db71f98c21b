import type { RelationshipStats } from '../commands/relationships';
import type { BondChange, TreatFact } from '../records/conversation';
import type { Later } from './later';
import type { ProfileCard } from './memory';
import type { Hostility } from './reply';

interface Named {
  id: string;
  name: string;
}

export interface Likes {
  like: string[];
  dislike: string[];
}

export interface Traits {
  likes?: Likes;
  values?: { core: string[]; top: string[] };
  skills?: { name: string }[];
  ambition?: string;
  school?: string;
  step?: string;
  nature?: Named;
  life?: Named;
  chars?: Named[];
  quirks?: unknown;
}

/** A Zoi's own take on one of their traits. */
export interface Flavor {
  name: string;
  /** Words joined by "_". */
  flavor: string;
  hand?: boolean;
  /** Made different from a near-identical Zoi's. */
  rerolled?: boolean;
}

/** A quirk grown lately: its id, the id of its cause, and its strength. */
export interface Growth {
  q: string;
  m?: string;
  s?: number;
}

/** A trait and the flavors that it can have. */
export interface FlavorRow {
  name: string;
  trait: string;
  options: string[];
  /** The one in use, and the game's own. */
  flavor: string;
  pick: string;
  hand?: boolean;
}

export type Habit = string | { id?: string } | null;

export type Tier =
  'stranger' | 'acquaintance' | 'friend' | 'close' | 'romance' | 'family' | 'business' | 'sour';

/** What two Ruza shared in the game: long ago (`steady`) and just now (`live`). */
export interface Moments {
  steady?: string;
  live?: string;
}

/** The shape of one reply, settled by code before the model writes. */
export interface TurnPlan {
  /** True: they answer. False: the texts are left on read. Otherwise the model decides. */
  answer?: boolean | null;
  maxTexts?: number;
  thought?: boolean;
  /** The plan in words, for the model. */
  note?: string;
  /** For the log. */
  why?: string;
}

export interface TextingHabits {
  habits: string[];
  faces?: string[] | null;
  /** How a dash is typed: "period", else as a comma. */
  dash?: string;
  laugh?: 'haha' | 'none' | '' | null;
  /** The player wrote this Zoi's voice. */
  own?: boolean;
}

export type CaseHabit = 'punctuation' | 'lowercase' | '';
export type EmojiHabit = 'none' | '' | 'one' | 'lots';

/** Who a Zoi is and how they text. */
export interface VoiceBrain {
  traits?(id: string): Promise<Traits | null>;
  likesNow?(id: string): Promise<Likes | null>;
  /** The traits that it has read already, without a request. */
  devTraitsOf?(id: string): Traits | null | undefined;
  flavorsOf?(id: string): Flavor[];
  habitsFor?(id: string, traits: Traits): Habit[];
  growthOf?(id: string): Growth[];
  /** One sentence for each of `growthOf`, in its order. */
  growthLines?(id: string): string[];
  /** True when something it keeps in the save went with them. */
  forgetGone?(ids: string[]): boolean;
  /** Something that makes a Zoi grow. */
  noteEvent?(id: string, event: 'block' | 'makeup' | 'badgered' | 'ignored', day?: number | null): void;
  onMilestone?(id: string, milestone: string, detail: string, extra: { step: string }): unknown;

  // What a reply is built from
  closeness?(stats: RelationshipStats | undefined, noRomance?: boolean): Tier;
  /** How they text this person. */
  block?(
    id: string,
    options: { stats: RelationshipStats | undefined; other: string; noRomance: boolean },
  ): Later<string>;
  moments?(id: string, options: { other: string; text: string }): Later<Moments | null>;
  plan?(
    id: string,
    options: { said: string; tier: Tier | ''; mood: string; thoughtDue: boolean },
  ): Later<TurnPlan | null>;
  /** May change the plan: a Zoi who feels badly treated can leave the texts on read. */
  answerTreat?(
    turn: TurnPlan | null | undefined,
    stance: string | undefined,
    roll: number,
    about: { kind: string; friendship?: number },
  ): void;
  /** The mood that a live readout's `now` names. */
  moodOf?(now: string): string;
  /** What somebody this close knows of the person on this card. */
  knownAbout?(card: ProfileCard, tier: Tier | '', separator: string): string;
  mannerLine?(id: string, options: { noRomance: boolean }): string;
  habitsOf?(id: string, tier: Tier | ''): TextingHabits;
  caseOf?(id: string, personality: string | undefined): CaseHabit;
  emojiOf?(id: string, personality: string | undefined, tier: Tier | ''): EmojiHabit;

  // What a reply sets off
  /** The tone that the texts and their treatment show; nothing leaves the model's label. */
  codeTone?(signs: {
    tone: string | null;
    hostility: Hostility | null;
    treat: TreatFact | null;
  }): string | null;
  /** "kind", "encouraging", "hostile" or another word. */
  toneGroup?(tone: string): string;
  /** These two feed a Zoi's growth meter. */
  pushNudge?(id: string, bond: BondChange | null, none: null, tone: string | null): void;
  noteBondShift?(id: string, other: string, amount: number, from: number, to: number): void;

  // For developers. What is set by hand counts only while `test` says so.
  setDevMode?(test: () => boolean): void;
  growthLabel?(cause: string): string;
  devFlavorRows?(id: string): FlavorRow[];
  /** An empty flavor goes back to the game's pick. */
  devSetFlavor?(id: string, trait: string, flavor: string): void;
  devResetFlavors?(id: string): void;
  QUIRK_DAYS?: Record<string, number>;
  devForced?(id: string, quirk: string): boolean;
  /** Gives a note for the developer. */
  devStartQuirk?(id: string, quirk: string, traits: Traits | null | undefined): string | undefined;
  devClearQuirks?(id: string): void;
}

export interface Looks {
  lasting?: string;
  current?: string;
}

export interface LooksBrain {
  parts?(id: string, name: string): Promise<Looks>;
}
