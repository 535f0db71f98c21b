import type { Later } from '../later';
import type { Maker, Outcome, PassedOn } from './maker';

/** The game's schedule, events, crime record and police, through the Lua half. */
export interface Schedule {
  police(id: string, service: string): Later<Outcome>;
  condition(question: unknown): unknown;
  crimeFrom(by: string, move: unknown, to: unknown): Later<(Outcome & { scores?: unknown }) | null>;
  birthday(played: string | null, id: string): Later<(Outcome & { days?: number }) | null>;
  photoPlane?(owner: string): unknown;
  /** A text in the form that the Lua half reads. */
  hex?(text: string): string;
}

/** The onlookers of a move, who may call the police. */
export interface Witness {
  take(move: unknown): void;
  why(id: string): string | null | undefined;
  reset(): void;
}

/** The mod's rows in the game's event tables, kept in slots. */
export interface EventRows {
  ready(): Later<Outcome>;
  warm(steps: unknown, minute: number): Later<Outcome>;
  prepare(spec: object): unknown;
  take(spec: object): unknown;
  update: PassedOn;
  swap: PassedOn;
  titles: PassedOn;
  release: PassedOn;
  extend: PassedOn;
  keepOnly?: PassedOn;
}

/** Writes the steps of an event that the game has none for. */
export interface EventForm {
  generic(): Later<unknown>;
  form: PassedOn;
}

export interface GameEvents {
  gone: unknown;
  look: unknown;
}

export interface StanceReader {
  peek: PassedOn;
  zoi: PassedOn;
}

interface CastRules {
  dials?(of: { traits: string[]; values: { top: string[]; core: string[] } }): unknown;
  canCast?(id: unknown): unknown;
  reader(hooks: object): StanceReader;
}

export interface EventModules {
  HalcyraWitness: Maker<Witness>;
  HalcyraCrowd: Maker<{ run: PassedOn }>;
  HalcyraEventRules: Maker<object>;
  HalcyraEventRows: Maker<EventRows>;
  HalcyraAftermath: Maker<{ watch(options: object): unknown }>;
  HalcyraEventForm: Maker<EventForm>;
  HalcyraEventRun: Maker<{ run: PassedOn }>;
  HalcyraGameEvent: Maker<GameEvents>;
  HalcyraSchedule: Maker<Schedule>;
  HalcyraSwitches: Partial<Maker<object>>;
  HalcyraCastRules: CastRules;
  /** Talk and the DMs share the instance in `live`. */
  HalcyraSuggest: Maker<object> & { live?: object };
  /** The library of moves, which loads on first use. */
  HalcyraMoves: object;
}
