/*
 * Works out who meets whom on a day, and what somebody is out doing now. Weekly appointments are
 * made afresh from a table and merged with the world's booked ones, then seen from one person's
 * side. `outingOf` narrows that to the present minute and adds errands, and the daily routine
 * builds on its answer.
 */
import { DAY_MINUTES, type Moment, minuteCount, weekdayOf } from './calendar';
import { PLACES, type PlaceKey } from './places';
import type { SaveName } from './saves';
import { type Appointment, findZoi, type Outing, type World, type Zoi } from './world';

type Standing = [
  weekday: Moment['weekday'],
  hour: number,
  what: string,
  doing: string,
  at: PlaceKey,
  a: number,
  b: number,
];

/** What two people do together every week, in the order of the day. */
const STANDING: Record<SaveName, Standing[]> = {
  park: [
    ['Monday', 12, 'Lunch', 'having lunch', 'cafe', 101, 124],
    ['Tuesday', 16, 'Cover review', 'looking at covers', 'studio', 101, 112],
    ['Tuesday', 19, 'Karaoke', 'singing karaoke', 'cafe', 101, 103],
    ['Wednesday', 7, 'Morning run', 'going for a run', 'park', 101, 9],
    ['Wednesday', 18, 'Band practice', 'practising with the band', 'school', 105, 122],
    ['Thursday', 18, 'Market dinner', 'eating at the market', 'pier', 102, 123],
    ['Friday', 19, 'Sunset walk', 'watching the sunset', 'pier', 103, 118],
    ['Saturday', 19, 'Date night', 'having a night out', 'pier', 101, 102],
    ['Sunday', 11, 'Tulips', 'planting tulips', 'park', 101, 106],
  ],
  holt: [
    ['Monday', 8, 'Coffee', 'having coffee', 'cafe', 101, 103],
    ['Wednesday', 13, 'Lunch', 'having lunch', 'bakery', 102, 106],
    ['Friday', 20, 'Tango', 'dancing tango', 'pier', 101, 102],
    ['Sunday', 10, 'A long walk', 'taking a long walk', 'park', 101, 104],
  ],
};

/**
 * Appointments and errands alike last this long; neither carries a length of its own here.
 */
const OUTING_MINUTES = 60;

/**
 * An appointment as one of its two people sees it: `partner` is the other one.
 */
export interface Plan extends Appointment {
  partner: Zoi;
  end: number;
}

function standingOn(world: World, day: number): Appointment[] {
  return STANDING[world.save]
    .filter(([weekday]) => weekday === weekdayOf(day))
    .map(([, hour, what, doing, at, ...people]) => {
      // Like "101_124@1001". It comes out the same on each call, so `calledOff` can refer to it.
      // Two standing appointments of the same pair on one weekday would share an id and be called
      // off together.
      const id = `${people.join('_')}@${day}`;
      return { id, people, what, doing, site: PLACES[at], start: minuteCount(day, hour, 0) };
    });
}

/** Also those that were called off, in the order of the day. Nobody has plans with the dead or the jailed. */
export function plansOf(world: World, id: number, day: number): Plan[] {
  const booked = world.booked.filter(({ start }) => Math.floor(start / DAY_MINUTES) === day);
  // Sorting works on a new array, so the world's own bookings keep their order. At equal starts
  // the standing appointment comes first.
  return [...standingOn(world, day), ...booked]
    .sort((a, b) => a.start - b.start)
    .flatMap((appointment): Plan[] => {
      const { people, start } = appointment;
      const other = people.find((one) => one !== id);
      // False when `id` is not among the people, which drops other people's appointments in the
      // check below.
      const partner = people.includes(id) && findZoi(world, other);
      if (!partner || partner.dead || partner.jailed) return [];
      return [{ ...appointment, partner, end: start + OUTING_MINUTES }];
    });
}

/** The plan or errand that somebody is on now; the later one where two overlap. */
export function outingOf(world: World, { id, errand }: Zoi): Outing | undefined {
  // Whoever stays away skips their plans, but can still be on an errand.
  const plans = id === world.staysAway ? [] : plansOf(world, id, Math.floor(world.minute / DAY_MINUTES));
  const kept: Outing[] = plans.filter((plan) => !world.calledOff.includes(plan.id));
  // The end is exclusive: a plan at 12:00 covers 12:00 to 12:59. The sort keeps ties in order, so
  // an errand wins over a plan with the same start.
  return [...kept, ...(errand ? [errand] : [])]
    .filter(({ start }) => start <= world.minute && world.minute < start + OUTING_MINUTES)
    .sort((a, b) => a.start - b.start)
    .at(-1);
}
