/*
 * Decides where somebody is and what they are doing at the world's present time. `routine` tries
 * the reasons in order of strength: jail, sleep or an outing, work or school, free time, and
 * finally home. The first that applies wins, so moving a step changes who overrides whom.
 * `activityOf` supplies the home and lays driving over the result.
 */
import type { Person } from './person';
import { PLACES, type PlaceKey, type Site } from './places';
import { outingOf } from './plans';
import { homeOf, now, type World, type Zoi } from './world';

export interface Activity {
  site: Site;
  /** Finishes "They are …" and "Back to …": "having dinner". */
  doing: string;
  asleep: boolean;
  /** At work or at school. */
  busy: boolean;
}

type Hours = readonly [from: number, until: number];

const SLEEP: Record<NonNullable<Person['sleeper']> | 'usual', Hours> = {
  early: [21, 5],
  usual: [23, 7],
  late: [2, 9],
};
const WORK: Hours = [9, 17];
const OUT_ON_WEEKDAYS: Hours = [9, 19];
const OUT_AT_WEEKENDS: Hours = [10, 20];
/**
 * The first row whose `until` is above the hour applies, so the rows must ascend: 19 gives dinner,
 * 20 the sofa.
 */
const AT_HOME: [until: number, doing: string][] = [
  [4, 'staying up far too late'],
  [10, 'having breakfast'],
  [20, 'having dinner'],
  [24, 'winding down on the sofa'],
];

/**
 * `until` is exclusive. Hours that run past midnight take the second branch: with [23, 7], both 23
 * and 2 are inside and 7 is not.
 */
const during = (hour: number, [from, until]: Hours): boolean =>
  from < until ? hour >= from && hour < until : hour >= from || hour < until;

export const isPupil = ({ stage }: Person): boolean => ['Child', 'LowTeen', 'HighTeen'].includes(stage);

function duty(zoi: Zoi, hour: number): [at: PlaceKey, doing: string] | null {
  if (!during(hour, WORK)) return null;
  // Tested before lunch and jobs, so pupils stay in class through both sittings.
  if (isPupil(zoi)) return ['school', 'sitting in class'];
  // The town takes its lunch in two sittings.
  const atLunch = hour === 12 + (zoi.id % 2);
  // Even ids are off at 12, odd ones at 13. The null lets the routine fall through to their
  // pastime.
  return zoi.job && !atLunch ? [zoi.job.at, zoi.job.doing] : null;
}

function routine(world: World, zoi: Zoi, home: Site): Activity {
  const { hour, weekday } = now(world);
  const awake = { asleep: false, busy: false };
  if (zoi.jailed) return { ...awake, site: PLACES.police, doing: 'serving a sentence' };
  const outing = outingOf(world, zoi);
  // A set `asleep` beats both clock and outing: true puts them to bed in the middle of one, false
  // keeps them up at 3. Left unset, an outing holds off sleep.
  if (zoi.asleep ?? (!outing && during(hour, SLEEP[zoi.sleeper ?? 'usual'])))
    return { site: home, doing: 'sleeping', asleep: true, busy: false };
  if (outing) return { ...awake, site: outing.site, doing: outing.doing };
  const weekend = weekday === 'Saturday' || weekday === 'Sunday';
  const work = weekend ? null : duty(zoi, hour);
  if (work) return { ...awake, site: PLACES[work[0]], doing: work[1], busy: true };
  if (during(hour, weekend ? OUT_AT_WEEKENDS : OUT_ON_WEEKDAYS))
    return { ...awake, site: PLACES[zoi.pastime[0]], doing: zoi.pastime[1] };
  return { ...awake, site: home, doing: AT_HOME.find(([until]) => hour < until)?.[1] ?? 'at home' };
}

/** Where somebody is and what they are doing, by the clock. */
export function activityOf(world: World, zoi: Zoi): Activity {
  // Somebody without a home spends their home hours, sleep included, at the pier.
  const activity = routine(world, zoi, homeOf(world, zoi) ?? PLACES.pier);
  // Site and `busy` stay as the routine gave them.
  return zoi.inCar ? { ...activity, doing: 'driving', asleep: false } : activity;
}
