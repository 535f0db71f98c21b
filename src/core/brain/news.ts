import type { Later } from './later';

export type Belief = 'yes' | 'doubts' | 'no';

/** One piece of news as one Zoi knows it. */
export interface KnownItem {
  /** Where it is missing, the part of `raw` before the first " · " stands in. */
  key?: string;
  raw?: string;
  what?: string;
  /** A short word for how they know it. */
  tag?: string;
  day?: string;
  /** The belief in words; either of the next two may give its code. */
  believes?: string;
  belief?: string;
  believesKey?: string;
  /** They did it, or saw it, themselves. */
  firstHand?: boolean;
  people?: (string | number | null)[];
  /** The Ruza whose names the player has unlinked from it. */
  unlinked?: (string | number)[];
}

export interface NewKnowledge {
  text: string;
  kind: string;
  people: string[];
  truth: string;
  believes: Belief;
}

/** The part of the news module that lets the player read and correct what one Zoi knows. */
export interface Knowledge {
  knownBy?(id: string): KnownItem[];
  setKnowledge?(id: string, key: string, change: { believes: Belief }): unknown;
  /** Something truthy when the new sentence was taken. */
  editItem?(key: string, change: { text: string }): unknown;
  /** Other Ruza keep it. */
  forget?(id: string, key: string): unknown;
  addKnowledge?(id: string, item: NewKnowledge): unknown;
  setUnlinked?(key: string, id: string, unlinked: boolean): unknown;
  /** Every Zoi forgets everything. Gives the number of items that went. */
  clearAll?(today: number | null): Later<number>;
  /** The hook runs after every change, inside the call that made it. */
  onChange?(hook: () => void): void;
}
