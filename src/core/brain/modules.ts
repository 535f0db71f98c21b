import type { Ask } from '../command';

export interface ActionsBrain {
  /** Reads a tag such as "[MOOD: happy 2]". */
  parseTags?(text: string): { mood?: string; level?: number; moodlet?: string; moodTitle?: string } | null;
  syncMoodName?(id: string): void;
  keepOldRows?(): void;
  dropOldMoods?(): void;
}

export interface CalendarRead {
  state: 'ok' | 'unknown';
}

export interface CalendarBrain {
  read(id: string, ticks: number, ask: Ask): Promise<CalendarRead>;
  ticksAt(day: number, hour: number, minute: number): number;
  onTags?(hook: (tags: unknown) => void): void;
}

export interface PlanItem {
  status: string;
  title: string;
  place?: string;
  when?: string;
  plan: { id: string; status: string };
}

export interface PlansBrain {
  /** The pair's plan together, for the prompt; empty without one. */
  line?(id: string, other: string): string;
  tick?(): void;
  forDay?(id: string, day: number): PlanItem[];
  gameKeys?(): Record<string, unknown>;
  /** Something truthy when a plan was called off. */
  cancel?(id: string, why: string, byPlayer: boolean): unknown;
}

export interface PhotoFitBrain {
  read?(address: string): { crop?: unknown } | null;
}

interface TagReader {
  onTags?(tags: unknown): void;
}

export interface SeenHearBrain {
  create(hooks: { told(move: unknown): void }): TagReader;
}

export interface RumoursBrain {
  create(hooks: Record<string, unknown>): TagReader;
}
