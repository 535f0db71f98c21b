/*
 * Puts a memory's time into words, joining whichever of the day, clock time, weather and season
 * are known.
 */
import { clockText } from '../../chatkit/thread/rules/clock';
import { dayLabel } from '../../chatkit/thread/rules/days';
import { weatherLine } from '../../chrome/sheet/clock-line';
import type { MemoryItem, When } from '../../core/brain/memory';
import type { GameClock } from '../../core/session';

const USUAL_SEASON_DAYS = 7;

type Today = Pick<GameClock, 'dayNum' | 'day_of_week' | 'seasonLen'>;

/**
 * Without both day numbers the weekday stands in, but only beside a clock time.
 */
function momentOf({ day, t, wd }: When, { dayNum, day_of_week }: Today): string {
  const dated = typeof day === 'number' && dayNum !== null;
  const dayWords = dated ? dayLabel(day, { day: dayNum, weekday: day_of_week }) : t && wd;
  return [dayWords, t && clockText(t)].filter(Boolean).join(' at ');
}

/** "Yesterday at 8:05 PM · Rain", with the season once the memory is a season old. */
export function memWhen({ when, day }: Pick<MemoryItem, 'when' | 'day'>, today: Today): string {
  if (!when) return day ?? '';
  // A missing day number makes the age NaN, which fails the comparison and leaves the season out.
  // With no season length, a memory of day 3 gets its season from day 10 on.
  const age = (today.dayNum ?? Number.NaN) - (when.day ?? Number.NaN);
  const season = age >= (today.seasonLen || USUAL_SEASON_DAYS) && when.season;
  return [momentOf(when, today), weatherLine(when.weather ?? '', null), season].filter(Boolean).join(' · ');
}

export const sinceWhen = (when: MemoryItem['when'], today: Today): string =>
  memWhen({ when }, today) || 'earlier';
