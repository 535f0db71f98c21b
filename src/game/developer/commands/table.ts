/** Each command takes the whole command record, and says for itself which fields it reads. */
export type Commands = Record<string, (record: never) => unknown>;

/** The outside tool may send an id as a number. */
export type Id = string | number;

/** Fails the command with these words. */
export function refuse(words: string): never {
  throw new Error(words);
}
