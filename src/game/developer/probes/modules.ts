/** The brain's modules as the probes see them: with members that nothing else in the app calls. */
import { saveState } from '../../../core/host-env';
import { services } from '../../../core/services';
import { newsModules } from '../../autonomy/news/modules';

/** A module's source of chance; null gives it its own back. */
type Dice = (() => number) | null;

export interface Knower {
  how?: string;
  from?: string;
  believes?: string;
  forgotten?: boolean;
}

export interface FiledItem {
  key: string;
  kind?: string;
  text?: string;
  actor?: string;
  target?: string;
  size?: number;
  tone?: string;
  src?: string;
  locked?: boolean;
  found?: { day?: number };
  knows?: Record<string, Knower>;
}

export interface Decision {
  a: string;
  status?: string;
  found?: unknown;
  caught?: unknown;
}

interface Waiting {
  output: string;
  speaker: string;
  me: string;
  types: string[];
  scope?: string;
  why?: string;
  newsKeys?: string[];
  notBefore?: number;
  retryAt?: number;
}

interface Hub {
  describe?(): string;
  queue?(): Waiting[];
  counts?(): unknown;
  clear?(): void;
  setRandom?(dice: Dice): void;
}

interface NewsActions {
  /** By the Zoi's id, "|" and the item's key. */
  state(): { decided: Record<string, Decision> };
  wantsToPass(id: string): string[];
}

interface Snoop {
  stats(): unknown;
  open(): unknown;
  begin(snooper: string, target: string, key: string): unknown;
  onMove(a: string, b: string, bag: string, eyes: unknown): unknown;
  setRandom(dice: Dice): void;
}

interface RumourSet {
  stamp?: unknown;
  list?: unknown[];
  cut?: unknown;
}

export const hub = () => services.HalcyraReactions?.hub as Hub | undefined;
export const newsAct = () => newsModules.newsAct as NewsActions | undefined;
export const snoop = () => newsModules.snoop as Snoop | undefined;
export const gossip = () => newsModules.gossip as { stats(): unknown } | undefined;

export const lastRumours = (): RumourSet | null =>
  (newsModules.rumourHear as { last?(): RumourSet | null } | undefined)?.last?.() ?? null;

/** The news module's own record in the save, by id. */
export const filed = () => (saveState() as { hcNews?: { items?: Record<string, FiledItem> } }).hcNews?.items;

export const itemsFrom = (prefix = ''): FiledItem[] =>
  Object.values(filed() ?? {}).filter(({ key }) => key.startsWith(prefix));

export const itemOf = (key: string | undefined) => itemsFrom().find((item) => item.key === key);

export const knowerIds = ({ knows = {} }: FiledItem): string[] => Object.keys(knows);

export const knowersWithHow = ({ knows = {} }: FiledItem): string[] =>
  Object.entries(knows).map(([id, { how }]) => `${id}:${how}`);

/** Calls a member of a module that a probe only hands its arguments to. */
export function pass<Answer = unknown>(
  module: object | null | undefined,
  name: string,
  ...args: unknown[]
): Answer {
  const member: unknown = module && Reflect.get(module, name);
  if (typeof member !== 'function') throw new Error(`the module with ${name} is not loaded`);
  return member.apply(module, args);
}
