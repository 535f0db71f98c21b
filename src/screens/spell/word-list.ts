import { log } from '../../core/log';
import { publish, services } from '../../core/services';

declare module '../../core/services' {
  interface Services {
    /** The accepted words in lower case, the most common first, with one space between them. */
    HalcyraSpellWords: string;
  }
}

/** Each word's place in the list. Going through the map gives the most common first. */
export type Ranks = ReadonlyMap<string, number>;

export function rankTable(list: string): Ranks {
  const table = new Map<string, number>();
  for (const word of list.split(' ')) if (word && !table.has(word)) table.set(word, table.size);
  return table;
}

const list = { table: null as Ranks | null, awaited: true };

/** Built on first use and kept. Without the list it is empty, and is built when the list has come. */
export function ranks(): Ranks {
  if (services.HalcyraSpellWords) list.table ??= rankTable(services.HalcyraSpellWords);
  return list.table ?? new Map();
}

/** While the list is on its way every word would look wrong. */
export const awaitingWords = (): boolean => list.awaited;

/** The list is larger than the rest of the app, so it is a file of its own that the first screen does not wait for. */
export async function loadWords(): Promise<void> {
  try {
    publish(
      'HalcyraSpellWords',
      services.HalcyraSpellWords ?? (await import('./words/words.txt?joined')).default,
    );
  } catch (error) {
    log.warn('spell', 'the word list did not load', error);
  }
  list.awaited = false;
}
