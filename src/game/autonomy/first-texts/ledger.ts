import { isRecent } from '../../social/rings/limits';

/** Game minutes after somebody asked the played Zoi out, before anybody may, and before the same Zoi may. */
const PRO_PLAN_GAP = 480;
const PRO_PLAN_PERSON = 2880;

type ByZoi = Record<string, number | undefined>;

/** A start whose outcome has not come back. */
export interface Pending {
  zoi: string;
  reasonId: string;
  /** The key of the news that is being passed on. */
  heard?: string;
  /** The game minute. */
  at: number;
  seq: number;
  /** It is in the day's count. A start at night never is. */
  counted: boolean;
  asksOut: boolean;
  /** The marks as they stood before it. */
  before: { at?: number; realAt: number; realBy?: number; planAt?: number; planBy?: number };
}

/** What a load clears: it is counted in the save's own time. */
const ofTheSave = () => ({
  /** The game minute of the latest start, and of each Zoi's. */
  at: undefined as number | undefined,
  by: {} as ByZoi,
  today: { day: null as number | null, n: 0 },
  /** By pair key. */
  pending: {} as Record<string, Pending | undefined>,
});

/** Who has texted first, and when. All played Ruza share it, and none of it is saved. */
export const ledger = {
  ...ofTheSave(),
  /** The real time of the latest start, and of each Zoi's. */
  realAt: 0,
  realBy: {} as ByZoi,
  /** The game minute at which anybody last asked the played Zoi out, and each Zoi. */
  planAt: undefined as number | undefined,
  planBy: {} as ByZoi,
  /** By Zoi, the reason of their latest text. */
  last: {} as Record<string, string | undefined>,
  stats: { asked: 0, skipped: 0, first: 0 },
  /** The manner line of the latest start. */
  style: '',
  starts: 0,
};

export const forgetTextingFirst = (): void => void Object.assign(ledger, ofTheSave());

export const startedOn = (day: number | null): number => (ledger.today.day === day ? ledger.today.n : 0);

/** A mark that lies ahead of the clock is another save's, and cools nothing. */
export const proPlanCooling = (zoi: string, now: number): boolean =>
  isRecent(ledger.planAt, PRO_PLAN_GAP, now) || isRecent(ledger.planBy[zoi], PRO_PLAN_PERSON, now);

export function bookStart(key: string, start: Omit<Pending, 'seq' | 'before'>, day: number | null): void {
  const { zoi, at } = start;
  const before = {
    at: ledger.at,
    realAt: ledger.realAt,
    realBy: ledger.realBy[zoi],
    planAt: ledger.planAt,
    planBy: ledger.planBy[zoi],
  };
  ledger.pending[key] = { ...start, before, seq: ++ledger.starts };
  ledger.at = ledger.by[zoi] = at;
  ledger.realAt = ledger.realBy[zoi] = Date.now();
  if (start.asksOut) ledger.planAt = ledger.planBy[zoi] = at;
  ledger.today = { day, n: startedOn(day) + Number(start.counted) };
}

export function takePending(key: string): Pending | undefined {
  const pending = ledger.pending[key];
  delete ledger.pending[key];
  return pending;
}

export function uncount(pending: Pending): void {
  if (pending.counted && ledger.today.n > 0) ledger.today.n--;
  pending.counted = false;
}

/** Gives back the gaps that everybody shares. An older start never undoes the marks of a newer one. */
export function proGiveBack(pending: Pending): void {
  const { at, before } = pending;
  if (pending.seq === ledger.starts) {
    ledger.realAt = before.realAt;
    if (ledger.at === at) ledger.at = before.at;
    uncount(pending);
  }
  if (pending.asksOut && ledger.planAt === at) ledger.planAt = before.planAt;
}

export function giveOwnMarksBack({ zoi, asksOut, before }: Pending): void {
  ledger.realBy[zoi] = before.realBy;
  if (asksOut) ledger.planBy[zoi] = before.planBy;
}
