import type { Ask } from '../commands';
import type { Later } from './later';
import type { GoodWord } from './social';

export interface ActionsBrain {
  /** Gives a Zoi a mood in the game; `about` is who caused it. */
  mood?(
    mood: string,
    level: number | undefined,
    id: string,
    cause: string,
    moodlet: string | undefined,
    title: string | undefined,
    about?: string,
  ): unknown;
  /** Starts looking at what is around the Zoi, while their answer is written. */
  warm?(id: string): void;
  /** Reads a tag such as "[MOOD: happy 2]". */
  parseTags?(text: string): { mood?: string; level?: number; moodlet?: string; moodTitle?: string } | null;
  /** `end` is set when the action cannot be done now. */
  prepare?(
    what: string,
    who: unknown,
    doer: string,
    move: string,
    targetId: unknown,
  ): Later<{ end?: unknown }>;
  socialWith?(kind: string, targetId: string, doer: string): Later<unknown>;
  travelTo?(id: string, site: unknown, name: string): Later<{ ok: boolean; why?: string }>;
  syncMoodName?(id: string): void;
  keepOldRows?(): void;
  dropOldMoods?(): void;
}

export interface CalendarEvent {
  id: string;
  /** "holiday", "festival", "birthday" or another kind. */
  type: string;
  /** The host and the guests. */
  owner?: string;
  members?: string[];
  /** Game time in ticks. */
  start: number;
  end: number;
  from: { day: number; hour: number; minute: number };
  /** "None" for an event without one. */
  name?: string;
  site?: string;
}

export type CalendarRead =
  { state: 'ok'; events: CalendarEvent[]; cut?: boolean } | { state: 'unknown'; why?: string };

/** The calendar and the plans around today as plain data, for the link. */
export interface PhoneCalendar {
  res: CalendarRead;
  plans: (PlanItem & { day: number })[];
  planned: Record<string, unknown>;
}

export interface CalendarBrain {
  read(id: string, ticks: number, ask: Ask): Promise<CalendarRead>;
  ticksAt(day: number, hour: number, minute: number): number;
  at(ticks: number): CalendarEvent['from'] | undefined;
  /** Drops what it has read, so that the next read asks the game. */
  forget?(): void;
  /** Set by the screens: gets each batch of tags that a read finds on the played Zoi. */
  onTags?: (tags: unknown) => void;
}

export interface PlanItem {
  status: string;
  title: string;
  place?: string;
  when?: string;
  plan: { id: string; status: string };
}

export interface OpenPlan {
  id: string;
  rev?: number;
  status: string;
  at?: unknown;
  owner: string;
  with?: string[];
}

/** A stretch of chat in which two Ruza may have made a plan. `who` and `names` hold first names. */
export interface PlanTalk {
  madeIn: 'dm';
  owner: string;
  other: string;
  lines: { who: string; text: string; day?: number; time?: string }[];
  names: Record<string, string>;
}

interface Visit {
  doer: string;
  targetId: string;
  what: string;
  note: string;
  madeIn: 'dm';
  word: GoodWord;
}

/** Some of what the plans module is given to act through. */
export interface PlanHooks {
  /** Plans were made or called off. */
  changed(): void;
  /** The visit for a good word has happened, or has failed on the way. */
  wordDone(word: GoodWord): void;
  wordLost(word: GoodWord): void;
}

export interface PlansBrain {
  setup?(hooks: PlanHooks): void;
  open?(owner: string): OpenPlan[];
  /** Reads the lines for a plan, and books it. */
  spot?(talk: PlanTalk): Promise<unknown>;
  /** The pair's plan together, for the prompt; empty without one. */
  line?(id: string, other: string): string;
  tick?(): void;
  /** Names places that this world has; empty without any. */
  placesLine?(): string;
  tieWord?(id: string, other: string): string;
  forDay?(id: string, day: number): PlanItem[];
  /** Newest first. */
  forPerson?(owner: string, other: string): PlanItem[];
  gameKeys?(): Record<string, unknown>;
  /** Calls every plan off without a word to anybody. Gives their number. */
  clearAll?(): Later<number>;
  /** Something truthy when a plan was called off. */
  cancel?(id: string, why: string, byPlayer?: boolean): unknown;
  /** Sends one Zoi to another, wherever they are, by an event of the game's own. */
  direct?(visit: Visit): Later<{ ok: boolean } | null | undefined>;
}

interface TagReader {
  take(tags: unknown): void;
}

export interface SeenHearBrain {
  create(hooks: { told(move: unknown): void }): TagReader;
}

export interface RumoursBrain {
  create(hooks: Record<string, unknown>): TagReader;
}
