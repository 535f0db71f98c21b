import { device, saveState } from '../../core/host-env';
import { clock } from '../../core/session';
import { anchorAfter, dateOf, type SeasonAnchor, type SeasonDate } from './season';

const STORAGE_KEY = 'hc_cal';

/** One for the device, whichever save is loaded. */
let cal: SeasonAnchor | null = null;

function storedAnchor(): SeasonAnchor | null {
  const stored = device.getJson<SeasonAnchor>(STORAGE_KEY);
  return typeof stored?.anchor === 'number' && typeof stored.last === 'number'
    ? (stored as SeasonAnchor)
    : null;
}

/** Learns from the clock on which day the season began. */
export function calObserve(): void {
  const { dayNum: day, day_of_week: weekday, season, seasonLen } = clock;
  if (typeof day !== 'number') return;
  const before = cal ?? storedAnchor();
  cal = anchorAfter(before, { day, weekday, season, seasonLen, save: saveState().hcSaveId });
  if (JSON.stringify(cal) !== JSON.stringify(before)) device.setJson(STORAGE_KEY, cal);
}

/** The date `offset` days from today; null while the running day is unknown. */
export function hubDate(offset: number): SeasonDate | null {
  calObserve();
  return cal && typeof clock.dayNum === 'number' ? dateOf(clock.dayNum + offset, cal) : null;
}
