import type { Conversation } from '../../../src/core/records/conversation';
import type { Person } from '../person';
import type { Pair } from '../ties';

/** A save as it ships with the sandbox. */
export interface Save {
  title: string;
  /** The playthrough's folder among the game's saves, and the slot in it. */
  folder: string;
  slot: string;
  savedTime: string;
  start: { day: number; hour: number; minute: number };
  played: number;
  people: Person[];
  /** The name of each household's home, by household id. */
  homes: Record<number, string>;
  pairs: Pair[];
  /** The chats that the mod had stored by then. */
  chats(): Record<string, Conversation>;
}
