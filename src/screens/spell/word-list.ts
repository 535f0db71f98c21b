import { sleep } from '../../core/async';
import { errorText } from '../../core/basics/text';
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

/** About 4,000 words, which take a few milliseconds. */
const SLICE_CHARS = 36_000;

export function rankTable(list: string, table = new Map<string, number>()): Ranks {
  for (const word of list.split(' ')) if (word && !table.has(word)) table.set(word, table.size);
  return table;
}

/** In one go the table would hold up the screens for several frames. */
async function rankInSlices(list: string): Promise<Ranks> {
  const table = new Map<string, number>();
  for (let from = 0; from < list.length; await sleep(0)) {
    const space = list.indexOf(' ', from + SLICE_CHARS);
    const to = space < 0 ? list.length : space;
    rankTable(list.slice(from, to), table);
    from = to;
  }
  return table;
}

const list = { table: null as Ranks | null, awaited: true };

/** Empty without the list. A list that the host has published is ranked on first use. */
export function ranks(): Ranks {
  if (services.HalcyraSpellWords) list.table ??= rankTable(services.HalcyraSpellWords);
  return list.table ?? new Map();
}

/** Without the list every word would look wrong. */
export const awaitingWords = (): boolean => list.awaited;

/** The list is larger than the rest of the app, so it is a file of its own that the first screen does not wait for. */
export async function loadWords(): Promise<void> {
  try {
    if (!services.HalcyraSpellWords) {
      const { default: words } = await import('./words/words.txt?joined');
      list.table = await rankInSlices(words);
      publish('HalcyraSpellWords', words);
    }
    list.awaited = false;
  } catch (error) {
    log.warn('spell', 'the word list did not load', errorText(error));
  }
}
