export type NoParams = Record<string, never>;

/** Nothing is read from the answer but whether the command was refused. */
export type NoFields = Record<never, never>;

/** Some answers give an id as a number and some as text: compare them as text. */
export type EntityId = number | string;

export interface Named {
  first_name?: string;
  last_name?: string;
}
