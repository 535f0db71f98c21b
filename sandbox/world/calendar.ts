/**
 * Turns a running count of minutes into a calendar moment and back, and words it for display.
 * `momentAt` splits the count into day and hour, then looks up weekday, season and sky in
 * repeating tables, counted from the first day. Nothing is stored or random, so the same count
 * gives the same moment.
 */
export const DAY_MINUTES = 1440;
/**
 * As long as a week, so a season starts on a Sunday and has each weekday once. A holiday therefore
 * needs no date: Friday in spring is day 1005.
 */
export const SEASON_DAYS = 7;
/** A new game begins on this running day, a Sunday in spring. */
const FIRST_DAY = 1000;

/**
 * Sunday must stay first, since the first running day counts as index 0.
 */
const WEEKDAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'] as const;
const SEASONS = ['Spring', 'Summer', 'Fall', 'Winter'] as const;
export const WEATHERS = ['Clear', 'PartlyCloudy', 'Cloudy', 'Rain', 'Snow'] as const;

export type Season = (typeof SEASONS)[number];
export type Weather = (typeof WEATHERS)[number];
type Weekday = (typeof WEEKDAYS)[number];

export interface Holiday {
  id: string;
  title: string;
  season: Season;
  weekday: Weekday;
}

export const HOLIDAYS: Holiday[] = [
  { id: 'BlossomFestival', title: 'Blossom Festival', season: 'Spring', weekday: 'Friday' },
  { id: 'HarbourRegatta', title: 'Harbour Regatta', season: 'Summer', weekday: 'Saturday' },
  { id: 'Halloween', title: 'Halloween', season: 'Fall', weekday: 'Friday' },
  { id: 'YearEndCelebration', title: 'Year-end celebration', season: 'Winter', weekday: 'Saturday' },
];

type Round<T> = readonly [T, ...T[]];

/** The mean temperature, and the weather of one half-day after another. */
const CLIMATE: Record<Season, { mean: number; skies: Round<Weather> }> = {
  Spring: { mean: 15, skies: ['PartlyCloudy', 'Clear', 'Cloudy', 'Rain', 'Clear'] },
  Summer: { mean: 25, skies: ['Clear', 'Clear', 'PartlyCloudy'] },
  Fall: { mean: 12, skies: ['Cloudy', 'Rain', 'PartlyCloudy', 'Clear', 'PartlyCloudy'] },
  Winter: { mean: 0, skies: ['Snow', 'Cloudy', 'Clear'] },
};

export interface Moment {
  day: number;
  hour: number;
  minute: number;
  weekday: Weekday;
  season: Season;
  /** From 1. */
  seasonDay: number;
  weather: Weather;
  temperature: number;
  night: boolean;
  holiday: Holiday | undefined;
}

/**
 * A plain `%` keeps the minus sign; this gives `wrap(-1, 7)` as 6, so day 999 is a Saturday.
 */
const wrap = (n: number, length: number): number => ((n % length) + length) % length;
const nth = <T>(round: Round<T>, n: number): T => round[wrap(n, round.length)] ?? round[0];

export const minuteCount = (day: number, hour: number, minute: number): number =>
  day * DAY_MINUTES + hour * 60 + minute;

export const weekdayOf = (day: number): Weekday => nth(WEEKDAYS, day - FIRST_DAY);

/** Date, time and weather all follow from the one minute count. */
export function momentAt(count: number): Moment {
  const day = Math.floor(count / DAY_MINUTES);
  // Expects a count of 0 or more, as this remainder is not wrapped.
  const hour = Math.floor((count % DAY_MINUTES) / 60);
  const days = day - FIRST_DAY;
  const weekday = weekdayOf(day);
  // Days 1000 to 1006 are spring, 1007 starts summer, and 1028 is spring again.
  const season = nth(SEASONS, Math.floor(days / SEASON_DAYS));
  // The sky moves on at midnight and noon, counted from the first day and not from the season's
  // start. On the afternoon of day 1003 the index is 3 * 2 + 1 = 7, which wraps to 2 of spring's
  // five: Cloudy.
  const { mean, skies } = CLIMATE[season];
  // Runs from 1 at 15:00 to -1 at 03:00, so spring swings between 20 and 10 degrees.
  const warmth = Math.cos(((hour - 15) / 12) * Math.PI);
  return {
    day,
    hour,
    minute: count % 60,
    weekday,
    season,
    seasonDay: wrap(days, SEASON_DAYS) + 1,
    weather: nth(skies, days * 2 + Math.floor(hour / 12)),
    temperature: Math.round((mean + 5 * warmth) * 10) / 10,
    night: hour < 6 || hour >= 20,
    holiday: HOLIDAYS.find((holiday) => holiday.season === season && holiday.weekday === weekday),
  };
}

const pad = (n: number): string => String(n).padStart(2, '0');

/** "08:15 PM", as the game writes times. */
export const timeText = ({ hour, minute }: Moment): string =>
  `${pad(hour % 12 || 12)}:${pad(minute)} ${hour < 12 ? 'AM' : 'PM'}`;

/** "PartlyCloudy" as "Partly Cloudy": how the game shows its own ids. */
export const spaced = (id: string): string => id.replace(/([a-z])([A-Z])/g, '$1 $2');
