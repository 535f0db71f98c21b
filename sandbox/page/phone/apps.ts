/*
 * Turns the state of the world into the rows that the phone's built-in apps list. Each app pairs
 * its glyph and colour with a function that is called with the world and the played Zoi and
 * returns titles with details. Weather and Calendar start from the same seven days, the apps about
 * people share one filter over acquaintances, and the remaining ones ignore the world and return a
 * fixed row. No rows are stored here, so a caller gets fresh ones by calling again.
 */
import type { PhoneApp } from '../../game/smartphone';
import { DAY_MINUTES, HOLIDAYS, momentAt, spaced, timeText } from '../../world/calendar';
import { fullName } from '../../world/person';
import { type Plan, plansOf } from '../../world/plans';
import { activityOf } from '../../world/routine';
import { isFamily, type Tie } from '../../world/ties';
import { acquaintances, type World, type Zoi } from '../../world/world';
import type { Glyph } from '../glyphs';

export type Row = [title: string, detail: string];

interface AppFace {
  glyph: Glyph;
  colour: string;
  rows(world: World, played: Zoi): Row[];
}

/**
 * Day 0 is the current minute and day 6 lies six times DAY_MINUTES later, so every entry is taken
 * at the present time of day.
 */
const week = ({ minute }: World) =>
  Array.from({ length: 7 }, (_, day) => momentAt(minute + day * DAY_MINUTES));

/**
 * Works in two calls: the first fixes who is wanted and what is said about them, the second
 * receives the world and builds the rows. The dead are dropped before the wanted test is asked.
 */
const people =
  (wanted: (tie: Tie) => boolean, detail: (world: World, zoi: Zoi, tie: Tie) => string): AppFace['rows'] =>
  (world, played) =>
    acquaintances(world, played.id)
      .filter(({ zoi, tie }) => !zoi.dead && wanted(tie))
      .map(({ zoi, tie }) => [fullName(zoi), detail(world, zoi, tie)]);

/**
 * The time loses its leading zero, so 09:30 AM reads 9:30 AM while 10:30 AM stays as it is.
 */
function planRow({ what, partner, site, start }: Plan): Row {
  const when = momentAt(start);
  return [
    `${what} with ${partner.first}, ${site.name}`,
    `${when.weekday}, ${timeText(when).replace(/^0/, '')}`,
  ];
}

const only = (title: string, detail: string) => (): Row[] => [[title, detail]];

/** The game's own apps. They exist so that the phone has screens other than its home screen. */
export const APP_FACES: Record<PhoneApp, AppFace> = {
  Weather: {
    glyph: 'cloudSun',
    colour: '#6db6f2',
    // The temperature belongs to this time of day on each date and is rounded, so 17.6 shows as
    // 18°.
    rows: (world) =>
      week(world).map((day) => [day.weekday, `${spaced(day.weather)}, ${Math.round(day.temperature)}°`]),
  },
  Calendar: {
    glyph: 'calendar',
    colour: '#f4899f',
    // Plans are compared by their end, so one under way stays listed: at minute 600 a plan from
    // 540 to 660 is kept, and one ending at 600 is gone. Holidays follow after the plans, whatever
    // the current day.
    rows: (world, { id }) => [
      ...week(world)
        .flatMap(({ day }) => plansOf(world, id, day))
        .filter((plan) => plan.end > world.minute && !world.calledOff.includes(plan.id))
        .map(planRow),
      ...HOLIDAYS.map(({ title, weekday, season }): Row => [title, `${weekday} in ${season}`]),
    ],
  },
  Map: {
    glyph: 'map',
    colour: '#63c79f',
    rows: people(
      (tie) => tie.hasNumber,
      (world, zoi) => activityOf(world, zoi).site.name,
    ),
  },
  Career: {
    glyph: 'briefcase',
    colour: '#e9a95f',
    rows: (_, { job }) => [job ? [job.name, job.rank] : ['No job', 'Plenty of time to text']],
  },
  Family: { glyph: 'family', colour: '#f59b7b', rows: people(isFamily, (_, __, tie) => tie.label) },
  Friends: {
    glyph: 'friends',
    colour: '#5fc1cf',
    rows: people(
      (tie) => !isFamily(tie),
      (_, __, tie) => `Friendship ${Math.round(tie.values.Friendship)}`,
    ),
  },
  News: { glyph: 'news', colour: '#8f9bc4', rows: only('Gull steals chip', 'More at six') },
  Phone: { glyph: 'phone', colour: '#6ccb8a', rows: only('No missed calls', 'Everybody texts') },
  Mail: { glyph: 'mail', colour: '#74a5f5', rows: only('No mail', 'The postman is at the pier') },
  Music: { glyph: 'music', colour: '#f07fb2', rows: only('Now playing', 'Waves, live') },
  Camera: { glyph: 'camera', colour: '#77739a', rows: only('No photos yet', 'Lovely light, though') },
};
