/*
 * Works out a Zoi's calendar from the town and the date, without storing any events. `read` turns
 * the given ticks into a day, walks the days around it and collects from `eventsOn` the holiday
 * and the birthdays of close friends. Times go out as ticks, with the day, hour and minute of the
 * start beside them.
 */
import type { CalendarBrain, CalendarEvent } from '../../src/core/brain/modules';
import { DAY_MINUTES, minuteCount, momentAt, SEASON_DAYS } from '../world/calendar';
import { acquaintances, type Zoi } from '../world/world';
import { town, zoiOf } from './surroundings';

/**
 * A tick is 100 nanoseconds: 60 seconds divided by 6e8.
 */
const TICKS_A_MINUTE = 6e8;
const YEAR_DAYS = 4 * SEASON_DAYS;
const PARTY_HOUR = 19;
const PARTY_HOURS = 3;
/** Whoever is this close gets a place in somebody's calendar. */
const DEAR_FRIENDSHIP = 55;

const ticksAt = (day: number, hour: number, minute: number): number =>
  minuteCount(day, hour, minute) * TICKS_A_MINUTE;

/**
 * Rounded down, so ticks within a minute belong to the minute that has begun.
 */
function at(ticks: number): CalendarEvent['from'] {
  const { day, hour, minute } = momentAt(Math.floor(ticks / TICKS_A_MINUTE));
  return { day, hour, minute };
}

const lasting = (day: number, hour: number, hours: number) => ({
  start: ticksAt(day, hour, 0),
  end: ticksAt(day, hour + hours, 0),
  from: { day, hour, minute: 0 },
});

/** Spread over the year by id, so that a household does not celebrate day after day. */
export const lastBirthday = ({ id }: Zoi, day: number): number =>
  day - ((day + YEAR_DAYS - ((id * 11) % YEAR_DAYS)) % YEAR_DAYS);

/**
 * With a year of 28 days, id 5 gives 55 % 28 = 27. On day 30 the last birthday is 30 - (31 % 28) =
 * 27, so it is not today; on day 27 it is.
 */
export const hasBirthday = (zoi: Zoi, day: number): boolean => lastBirthday(zoi, day) === day;

function eventsOn(day: number, owner: string): CalendarEvent[] {
  // `momentAt` counts in minutes, so this is the day's midnight.
  const { holiday } = momentAt(day * DAY_MINUTES);
  const birthdays = acquaintances(town(), Number(owner))
    .filter(({ zoi, tie }) => !zoi.dead && tie.values.Friendship >= DEAR_FRIENDSHIP && hasBirthday(zoi, day))
    .map(({ zoi }) => ({
      id: `Birthday_${zoi.id}`,
      type: 'birthday',
      name: `${zoi.first}'s birthday`,
      owner: String(zoi.id),
      members: [owner],
      ...lasting(day, PARTY_HOUR, PARTY_HOURS),
    }));
  if (!holiday) return birthdays;
  return [{ id: holiday.id, type: 'holiday', name: holiday.title, ...lasting(day, 0, 24) }, ...birthdays];
}

export const calendar: CalendarBrain = {
  /** From a week back to a week ahead. */
  async read(id, ticks) {
    if (!zoiOf(id)) return { state: 'unknown', why: 'nobody has this id' };
    const first = at(ticks).day - SEASON_DAYS;
    // With 7 days to a season this makes 15 days: seven before, the day itself and seven after.
    const days = Array.from({ length: 2 * SEASON_DAYS + 1 }, (_, index) => first + index);
    return { state: 'ok', events: days.flatMap((day) => eventsOn(day, id)) };
  },
  ticksAt,
  at,
};
