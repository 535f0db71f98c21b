import { DAY_MINUTES, type Moment, minuteCount, momentAt } from './calendar';
import type { PlaceKey } from './places';
import type { SaveName } from './saves';
import { findZoi, type World, type Zoi } from './world';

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

const PLAN_MINUTES = 60;

export interface Plan {
  id: string;
  what: string;
  /** Finishes "They are …". */
  doing: string;
  at: PlaceKey;
  partner: Zoi;
  start: number;
  end: number;
}

/** Also those that were called off. Nobody has plans with the dead or the jailed. */
export function plansOf(world: World, id: number, day: number): Plan[] {
  const today = momentAt(day * DAY_MINUTES).weekday;
  return STANDING[world.save].flatMap(([weekday, hour, what, doing, at, ...pair]): Plan[] => {
    if (weekday !== today || !pair.includes(id)) return [];
    const other = pair.find((one) => one !== id);
    const partner = findZoi(world, other);
    if (!partner || partner.dead || partner.jailed) return [];
    const start = minuteCount(day, hour, 0);
    return [{ id: `${pair.join('_')}@${day}`, what, doing, at, partner, start, end: start + PLAN_MINUTES }];
  });
}

/** The plan that somebody is at now. */
export function outingOf(world: World, id: number): Plan | undefined {
  if (id === world.staysAway) return undefined;
  return plansOf(world, id, Math.floor(world.minute / DAY_MINUTES)).find(
    (plan) => plan.start <= world.minute && world.minute < plan.end && !world.calledOff.includes(plan.id),
  );
}
