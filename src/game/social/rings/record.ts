/*
 * Brings the ring limits together with the save, the settings and the game clock. Callers get the
 * live record of the played Zoi, so what they count in it is kept with the next save.
 */
import { isRecord } from '../../../core/basics/text';
import { gameMinute } from '../../../core/clock';
import { saveState } from '../../../core/host-env';
import { rateOf } from '../../../core/records/settings-record';
import { clock, session } from '../../../core/session';
import { sharedCfg } from '../../../core/settings';
import { CALL_RATES, type CallRate, type CallRecord, fitsLimits, type GameTime } from './limits';

declare module '../../../core/host-env' {
  interface SaveState {
    /** By the id of the Zoi who was rung. */
    hcCallAutonomy?: Record<string, CallRecord>;
  }
}

export const callRate = (): CallRate => CALL_RATES[rateOf(sharedCfg(), 'callRate')];

/** The played Zoi's, made or completed where the save lacks it. */
export function callRecord(): CallRecord {
  const [state, me] = [saveState(), session.ownerId ?? ''];
  const all = state.hcCallAutonomy && isRecord(state.hcCallAutonomy) ? state.hcCallAutonomy : {};
  const stored = all[me];
  const record =
    stored && isRecord(stored) ? stored : { at: null, by: {}, day: null, n: 0, tried: {}, lastReason: {} };
  // A map that is absent or not a record starts empty, while the times and counts beside it are
  // kept.
  for (const map of ['by', 'tried', 'lastReason'] as const) if (!isRecord(record[map])) record[map] = {};
  all[me] = record;
  state.hcCallAutonomy = all;
  return record;
}

/** Null while the clock is unread. */
export function gameTime(): GameTime | null {
  const [now, today] = [gameMinute(), clock.dayNum];
  return now === null || today === null ? null : { now, today };
}

/**
 * An unread clock refuses the call before the record is touched. At the normal rate, a ring 200
 * game minutes ago is past the gap of 180, but its own caller must wait for 720.
 */
export function callAllowed(from: string): boolean {
  const time = gameTime();
  return time !== null && fitsLimits(callRecord(), callRate(), from, time);
}
