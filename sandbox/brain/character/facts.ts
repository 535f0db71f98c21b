/*
 * Answers a profile card's questions about one Zoi from the state of the town. The mood path finds
 * where the Zoi is and what they are doing, then weighs their ties for reasons to be happy, sad or
 * tense. The facts path works out birthday, age group, home and work. Both look the Zoi up by id
 * and give null when there is none, but only the mood is also null for the dead.
 */
import type { ChatBrain, Feelings, MoodReason } from '../../../src/core/brain/chat';
import { minuteCount, momentAt } from '../../world/calendar';
import { activityOf, isPupil } from '../../world/routine';
import { acquaintances, homeOf, now, type Zoi } from '../../world/world';
import { lastBirthday } from '../calendar';
import { ageGroupOf, readout } from '../readout';
import { town, zoiOf } from '../surroundings';
import { capital } from '../words';

const FOND = 55;

/** The mood itself weighs most; the rest comes from who is around, and who no longer is. */
function reasonsFor(zoi: Zoi): MoodReason[] {
  const world = town();
  const { site, busy, asleep } = activityOf(world, zoi);
  const ties = acquaintances(world, zoi.id);
  // Company and loss are both looked for among the dear, so a dead acquaintance at Friendship 54
  // is not missed, while one at 55 is.
  const dear = ties.filter(({ tie }) => tie.values.Friendship >= FOND).map(({ zoi: other }) => other);
  // A dead friend must not count as company, and the place is compared by id.
  const company = dear.find((other) => !other.dead && activityOf(world, other).site.id === site.id);
  const missed = dear.find(({ dead }) => dead);
  // Anything below zero is enough, so -1 already makes a foe.
  const foe = ties.find(({ tie }) => tie.values.Friendship < 0)?.zoi;
  const reasons = [
    {
      emotion: zoi.mood,
      title: busy ? 'A full day' : 'Time to themselves',
      reason: asleep ? 'Fast asleep' : `Thinking about ${zoi.likes[0]}`,
      value: 8,
    },
    company && {
      emotion: 'Happy',
      title: 'Good company',
      reason: 'Somebody dear is nearby',
      from: company.first,
      value: 5,
    },
    missed && { emotion: 'Sad', title: 'An empty chair', reason: `Misses ${missed.first}`, value: -4 },
    foe && {
      emotion: 'Tense',
      title: 'Bad blood',
      reason: 'A quarrel was never settled',
      from: foe.first,
      value: -3,
    },
  ];
  // A search that found nobody left undefined in the list; only the first entry is certain.
  return reasons.filter((reason) => reason !== undefined);
}

async function moodNow(id: string | number): Promise<Feelings | null> {
  const zoi = zoiOf(id);
  if (!zoi || zoi.dead) return null;
  const { site, doing } = activityOf(town(), zoi);
  return { mood: zoi.mood, reasons: reasonsFor(zoi), doing: { name: site.name, hint: capital(doing) } };
}

/** What a profile card asks of the game. */
export const facts = {
  moodNow,
  feelingsData: moodNow,

  async profileFacts(id) {
    const zoi = zoiOf(id);
    if (!zoi) return null;
    const born = lastBirthday(zoi, now(town()).day);
    // momentAt takes minutes, so the birthday's day number is turned into a minute count before
    // its season is read.
    const { season, seasonDay } = momentAt(minuteCount(born, 0, 0));
    return {
      born,
      birthday: `${season} ${seasonDay}`,
      stage: ageGroupOf(zoi),
      step: zoi.stage,
      pronouns: readout.pronounsOf(zoi.gender),
      home: homeOf(town(), zoi)?.name,
      work: zoi.job && `${zoi.job.name} (${zoi.job.rank})`,
      student: isPupil(zoi),
    };
  },
} satisfies Partial<ChatBrain>;
