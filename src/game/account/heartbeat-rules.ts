export const HB_UP_MS = 45_000;
const HB_UP_JITTER_MS = 10_000;
const HB_SLOW_MS = 120_000;
const HB_DOWN_MIN_MS = 60_000;
const HB_DOWN_MAX_MS = 180_000;
const HB_FAILS_FOR_DOWN = 2;

export interface Beat {
  state: 'unknown' | 'up' | 'down';
  /** Misses in a row. */
  fails: number;
}

/** A service that throttles has answered. A page that is not JSON is something in between answering for it. */
export const hbProbeOk = ({ status, json }: { status: number; json: boolean }): boolean =>
  status === 429 || (status === 200 && json);

export function hbStep({ state, fails }: Beat, hit: boolean): Beat {
  if (hit) return { state: 'up', fails: 0 };
  return { state: fails + 1 >= HB_FAILS_FOR_DOWN ? 'down' : state, fails: fails + 1 };
}

export function hbEvery(state: Beat['state'], chance: number, panelClosed = false): number {
  if (state === 'down') return HB_DOWN_MIN_MS + Math.floor(chance * (HB_DOWN_MAX_MS - HB_DOWN_MIN_MS));
  return (panelClosed ? HB_SLOW_MS : HB_UP_MS) + Math.floor(chance * HB_UP_JITTER_MS);
}
