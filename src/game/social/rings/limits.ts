import type { Rate } from '../../../core/records/settings-record';

/** In game minutes: `gap` between any two rings, `person` between two of one caller. `day` is the daily most. */
export const CALL_RATES = {
  low: { gap: 360, person: 1440, day: 1, chance: 0.05 },
  normal: { gap: 180, person: 720, day: 2, chance: 0.1 },
  high: { gap: 90, person: 360, day: 4, chance: 0.2 },
} satisfies Record<Rate, object>;

export type CallRate = (typeof CALL_RATES)[Rate];

/** The rings to one played Zoi. Times are game minutes, and the maps go by the caller's id. */
export interface CallRecord {
  at: number | null;
  by: Record<string, number>;
  /** `n` rings were counted on this game day. */
  day: number | null;
  n: number;
  /** When an automatic roll last asked whether they call. */
  tried: Record<string, number>;
  lastReason: Record<string, string>;
}

export interface GameTime {
  now: number;
  today: number;
}

/** A mark later than now was left by game time that went back, and holds nothing up. */
export const isRecent = (mark: number | null | undefined, gap: number, now: number): boolean =>
  typeof mark === 'number' && now >= mark && now - mark < gap;

export function fitsLimits(
  record: CallRecord,
  rate: CallRate,
  from: string,
  { now, today }: GameTime,
): boolean {
  if (record.day === today && record.n >= rate.day) return false;
  return !isRecent(record.at, rate.gap, now) && !isRecent(record.by[from], rate.person, now);
}

/** Every ring counts as it starts, so that somebody who was declined cannot ring again at once. */
export function countRing(record: CallRecord, from: string, { now, today }: GameTime): void {
  record.n = record.day === today ? record.n + 1 : 1;
  record.day = today;
  record.at = now;
  record.by[from] = now;
}
