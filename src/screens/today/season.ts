import { stripIndex } from './week';

/** The game tells no date, only a running day number: the day of the season is counted from an anchor. */
export interface SeasonAnchor {
  /** The running day on which the season began. */
  anchor: number;
  guess: boolean;
  len: number;
  /** The season and the running day last seen. */
  season: string;
  last: number;
  /** The save in which that was; none while its id is unknown. */
  save?: string;
}

export interface Look {
  day: number;
  weekday: string;
  season: string;
  seasonLen?: number;
  save?: string;
}

export interface SeasonDate {
  /** From 1. */
  n: number;
  season: string;
}

/** A new save starts on this running day, a Sunday. */
const HUB_DAY_ZERO = 1000;
const HUB_SEASONS = ['Spring', 'Summer', 'Fall', 'Winter'];
const DEFAULT_LENGTH = 7;

export const isAutumn = (season: string): boolean => /autumn/i.test(season);

const lengthOr = (len = 0): number => (len > 0 ? len : DEFAULT_LENGTH);

function firstAnchor({ day, weekday }: Look): Pick<SeasonAnchor, 'anchor' | 'guess'> {
  const index = stripIndex(weekday);
  if (index < 0) return { anchor: day, guess: true };
  const sinceSunday = (index + 1) % 7;
  const countFits = day >= HUB_DAY_ZERO && (day - HUB_DAY_ZERO) % 7 === sinceSunday;
  return countFits ? { anchor: HUB_DAY_ZERO, guess: false } : { anchor: day - sinceSunday, guess: true };
}

const sameSave = (known: SeasonAnchor, { save }: Look): boolean =>
  !known.save || !save || known.save === save;

/** Only a turn between two looks that are at most a day apart tells on which day the season began. */
const justTurned = (known: SeasonAnchor, look: Look): boolean =>
  Boolean(look.season && known.season) &&
  look.season !== known.season &&
  known.last >= look.day - 1 &&
  sameSave(known, look);

/** Until the phone's lock screen has covered a swap, the clock is still that of the save before. */
const isStale = (known: SeasonAnchor, { day, season }: Look): boolean =>
  known.last === day && known.season === season;

/** What is known after one more look at the clock. */
export function anchorAfter(stored: SeasonAnchor | null, look: Look): SeasonAnchor {
  const { day } = look;
  // Time never runs backwards in one save.
  const known = stored && stored.last <= day ? stored : null;
  const { anchor, guess } =
    known && justTurned(known, look) ? { anchor: day, guess: false } : (known ?? firstAnchor(look));
  const len = lengthOr(look.seasonLen);
  return {
    anchor: anchor + Math.floor((day - anchor) / len) * len,
    guess,
    len,
    season: look.season || known?.season || '',
    last: day,
    save: (known && isStale(known, look) && known.save) || look.save,
  };
}

function seasonAfter(season: string, turns: number): string {
  const year = HUB_SEASONS.map((name) => (name === 'Fall' && isAutumn(season) ? 'Autumn' : name));
  const now = year.findIndex((name) => name.toLowerCase() === season.toLowerCase());
  return now < 0 ? season : (year[(((now + turns) % 4) + 4) % 4] ?? season);
}

export function dateOf(day: number, { anchor, len, season }: SeasonAnchor): SeasonDate {
  const turns = Math.floor((day - anchor) / len);
  return { n: day - anchor - turns * len + 1, season: seasonAfter(season, turns) };
}
