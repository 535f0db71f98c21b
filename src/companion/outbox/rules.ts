/** What waits for the game, and the rules of when it may go and how long it is kept. They know no link and no page. */
import { DAY_MINUTES } from '../../core/basics/numbers';
import type { Message } from '../../core/records/conversation';
import type { TalkMessage } from '../../core/records/talk';
import type { Context } from '../link/protocol/op';
import { type OpName, UNSAID } from '../link/protocol/ops';

const DAY = 86_400_000;
const WEEK = 7 * DAY;
const KEEP = 60 * DAY;
/** The most that one look adds to an age, whatever the phone's clock did meanwhile. */
const STEP = DAY;

/** The save and the Zoi that a request is for. */
export interface Origin extends Context {
  /** Only earlier versions of the app read it. */
  linkId: string;
}

export interface Entry {
  op: OpName;
  /** With the context of its origin. */
  args: object;
  origin: Origin;
  /** When it was made, how long it has waited, and when that was last counted; all in ms. */
  at: number;
  age: number;
  seen: number;
  /** The game's minute at which it was made. */
  minute?: number | null;
  /** It could not go yet. Without this it is on its way, and nobody is told of it. */
  waits?: boolean;
  /** A memory edit that this game takes only while its own Zoi is played. */
  strict?: boolean;
  /** For a text of a card: what the game may hold there, from the words before to these. */
  was?: string[];
}

/** A text with a bubble of its own. `key` is the other Zoi of a direct message. */
export type Bubble = { key: string } & ({ scope: 'dm'; msg: Message } | { scope: 'talk'; msg: TalkMessage });

export type TextEntry = Entry &
  Bubble & {
    id: string | undefined;
    /** Of one that the game may have: the ids there of the other texts of the same words. */
    others?: (string | undefined)[];
    /** The newest message that the game had shown in its chat when it went off; empty for none. */
    after?: string;
  };

export const isText = (entry: Entry): entry is TextEntry => 'msg' in entry;

/** What is "queued" waits for the game. A text that has gone off is "sent", and one that was refused "failed". */
export function turn(entry: Entry, state: 'queued' | 'sent' | 'failed'): void {
  entry.waits = state === 'queued';
  if (!isText(entry)) return;
  entry.msg.rc = state;
  if (state === 'failed') entry.others = undefined;
}

const isMemoryEdit = ({ op }: Entry): boolean => op.startsWith('memory.');

export const sameZoi = (a: Context, b: Context | null): boolean =>
  a.saveId === b?.saveId && a.ownerId === b.ownerId;

/**
 * An older copy of the save is loaded, which has the same id and gets nothing from its own future. One that is only
 * some hours behind is the newest one, of a game that was closed without saving.
 */
export const isAhead = ({ minute }: Entry, now: number): boolean => (minute ?? 0) > now + DAY_MINUTES;

/** The game makes a memory edit for whichever Zoi it names; everything else waits for its own. */
export function isReady(entry: Entry, now: Origin | null): boolean {
  if (!isMemoryEdit(entry) || entry.strict) return sameZoi(entry.origin, now);
  return entry.origin.saveId === now?.saveId;
}

/** After a "conversation_changed". While the phone still shows the entry's own Zoi, that refusal was about something else. */
export const turnsStrict = (entry: Entry, now: Origin | null, memAnyZoi: boolean | undefined): boolean =>
  isMemoryEdit(entry) && !memAnyZoi && !sameZoi(entry.origin, now);

/** Counts the waiting up to `now`. True when that is worth storing: a first age, or a week or two months reached. */
export function aged(entry: Entry, now: number): boolean {
  const { at, age, seen } = entry;
  entry.seen = now;
  if (!Number.isFinite(age) || age < 0) {
    entry.age = Number.isFinite(at) && at <= now ? Math.min(now - at, KEEP - STEP) : 0;
    return true;
  }
  entry.age += Math.max(0, Math.min(now - seen, STEP)) || 0;
  return [WEEK, KEEP].some((mark) => age < mark && entry.age >= mark);
}

const waitsElsewhere = (entry: Entry, played: Context | null, ms: number): boolean =>
  !sameZoi(entry.origin, played) && entry.age >= ms;

export const isUnsaid = ({ op }: Entry): boolean => UNSAID.has(op);

/** A text that has waited a week for another Zoi or save is kept, but no longer talked about. */
export const isCounted = (entry: Entry, played: Context | null): boolean =>
  isText(entry) && !waitsElsewhere(entry, played, WEEK);

/** Its Zoi may have died, or their save may never be opened again. */
export const isGivenUp = (entry: Entry, played: Context | null): boolean =>
  waitsElsewhere(entry, played, KEEP);
