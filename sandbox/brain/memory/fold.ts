import type { MemoryBrain } from '../../../src/core/brain/memory';
import type { Message } from '../../../src/core/records/conversation';
import type { Settings } from '../../../src/core/records/settings-record';
import { keep } from '../surroundings';
import { firstWord, oneLine } from '../words';
import { recall } from './recall';
import { entryOf, openMemory } from './store';

const LENGTHS = { short: 8, normal: 16, long: 32 };
const KEPT_OF_A_FOLD = 4;
const QUOTE_MAX = 140;
const NEVER_ARRIVED: Message['rc'][] = ['gone', 'blocked', 'jailed'];

/** One Zoi's side of a chat. */
export interface Side {
  owner: string;
  about: string;
  aboutName: string;
  key: string;
  msgs: readonly Message[];
}

export const span = (cfg: Readonly<Settings> | null): number =>
  LENGTHS[cfg?.memLen ?? 'long'] ?? LENGTHS.long;

/** How many messages at the chat's front are folded. A chat that is shorter than that was cleared. */
export function start(owner: string, about: string, key: string, count = Infinity): number {
  const upto = entryOf(owner, about).memory?.upto ?? {};
  if ((upto[key] ?? 0) > count) delete upto[key];
  return upto[key] ?? 0;
}

/** No model is asked: the texts that said most are remembered in their own words. */
function worthKeeping(texts: Message[], owner: string): Message[] {
  const seen = texts.filter(({ from, rc }) => from === owner || !NEVER_ARRIVED.includes(rc));
  const longest = [...seen].sort((a, b) => b.t.length - a.t.length).slice(0, KEPT_OF_A_FOLD);
  return seen.filter((text) => longest.includes(text));
}

/**
 * Once the unfolded texts fill the history, all but half a history of them become memories. In one step
 * rather than text by text, so that the front of the requests stays the same for many turns.
 */
export function foldSide(side: Side, history: number, force: boolean, day: string): boolean {
  const { owner, about, aboutName, key, msgs } = side;
  const unfolded = msgs.slice(start(owner, about, key, msgs.length)).filter(({ k }) => k === 'text');
  const old = unfolded.slice(0, -history / 2);
  const newestOld = old.at(-1);
  if (!newestOld || (unfolded.length < history && !force)) return false;

  for (const { from, t } of worthKeeping(old, owner)) {
    const who = from === owner ? 'I' : firstWord(aboutName);
    const words = [...oneLine(t)].slice(0, QUOTE_MAX).join('');
    recall.addItem(owner, about, `${who} said: "${words}"`, { day });
  }
  const memory = openMemory(owner, about);
  memory.upto = { ...memory.upto, [key]: msgs.indexOf(newestOld) + 1 };
  keep();
  return true;
}

export const folding = {
  LENGTHS,
  span,
  start,
  /** A fold is over within the call that starts it. */
  isFolding: () => false,

  maybeFoldConv({ ids: [a, b], msgs }, key, names, cfg, force, day) {
    const fold = (owner: string, about: string): boolean =>
      foldSide({ owner, about, aboutName: names[about] ?? 'They', key, msgs }, span(cfg), force, day);
    return [fold(a, b), fold(b, a)].includes(true);
  },
} satisfies Partial<MemoryBrain>;
