/*
 * Puts a townsperson's state into words for the prompts, mostly as "Label: value" lines. It reads
 * the town and changes nothing there. `context` joins the two halves: `lifeOf` for what lasts,
 * such as home, job and family, and `presentOf` for the moment, such as place, mood, weather and
 * company. Keeping them apart lets the lasting half stay the same while the other changes with the
 * clock.
 */
import type { ChatBrain } from '../../src/core/brain/chat';
import { spaced } from '../world/calendar';
import { fullName, type LifeStage } from '../world/person';
import { PLACES } from '../world/places';
import { activityOf, isPupil } from '../world/routine';
import { homeOf, household, living, now, spouseOf, type Zoi } from '../world/world';
import { hasBirthday } from './calendar';
import { town, zoiOf } from './surroundings';
import { clockLabel, lines, paragraphs } from './words';

const NEARBY_NAMED = 4;

/**
 * A stage that is not listed goes by its own name, through `ageGroupOf`.
 */
const AGE_GROUPS: Partial<Record<LifeStage, string>> = {
  LowTeen: 'Young teenager',
  HighTeen: 'Teenager',
  Youth: 'Young adult',
  Old: 'Older adult',
};

export const ageGroupOf = ({ stage }: Zoi): string => AGE_GROUPS[stage] ?? stage;

const names = (people: Zoi[]): string => people.map(fullName).join(', ');

/**
 * A job comes before school, so a pupil who also works is described by the job alone.
 */
export function jobOf(zoi: Zoi): string {
  if (zoi.job) return `${zoi.job.name} (${zoi.job.rank}) at ${PLACES[zoi.job.at].name}`;
  return isPupil(zoi) ? `Pupil at ${PLACES.school.name}` : 'none';
}

/** What stays the same from turn to turn. */
export function lifeOf(zoi: Zoi): string {
  const world = town();
  const home = homeOf(world, zoi);
  // The household includes the person asked about, who must not be listed as living with
  // themselves.
  const housemates = household(world, zoi.household).filter(({ id }) => id !== zoi.id);
  const spouse = spouseOf(world, zoi.id);
  return lines(
    '[Your life]',
    `Age group: ${ageGroupOf(zoi)}`,
    `Job: ${jobOf(zoi)}`,
    home && `Home: ${home.name}`,
    housemates.length > 0 && `You live with: ${names(housemates)}`,
    spouse && `Married to: ${fullName(spouse)}`,
  );
}

/** The screens know "outdoors", the two lines of the clock and the heading "[People near you]" by their words. */
export function presentOf(zoi: Zoi): string {
  const world = town();
  // The clock is read once, so that holiday, birthday, time and weather all speak of the same
  // minute.
  const moment = now(world);
  const { site, doing } = activityOf(world, zoi);
  // Near means at the same site by what each one is doing now. Of these the text names the first
  // four, in the town's order, and does not say that there are more.
  const near = living(world).filter((one) => one.id !== zoi.id && activityOf(world, one).site.id === site.id);
  return paragraphs(
    lines(
      `Doing: ${doing}`,
      `Where: ${site.name}${site.id.includes('_Out') ? ' (outdoors)' : ''}`,
      `Mood: ${zoi.mood}`,
      moment.holiday && `Today in town: ${moment.holiday.title}`,
      hasBirthday(zoi, moment.day) && 'Today is your birthday.',
      `World time: ${moment.weekday} ${clockLabel(moment)}, ${moment.season}`,
      `Weather outside: ${spaced(moment.weather)}`,
    ),
    near.length > 0 && lines('[People near you]', names(near.slice(0, NEARBY_NAMED))),
  );
}

export const readout = {
  context(id, done) {
    const zoi = zoiOf(id);
    // An id that belongs to nobody still gets its answer, which is null, so the caller is not left
    // waiting.
    done(zoi ? { who: lifeOf(zoi), now: presentOf(zoi), asleep: activityOf(town(), zoi).asleep } : null);
  },
  feelings(id, name) {
    const zoi = zoiOf(id);
    return zoi ? `${name} looks ${zoi.mood.toLowerCase()}.` : '';
  },
  // Any other value, or none, gives "they/them".
  pronounsOf: (gender) => ({ Female: 'she/her', Male: 'he/him' })[gender] ?? 'they/them',
  // 0 is "today", 1 is "yesterday", and from there on it counts: 2 gives "2 days ago".
  daysAgo: (days) => ['today', 'yesterday'][days] ?? `${days} days ago`,
} satisfies Partial<ChatBrain>;
