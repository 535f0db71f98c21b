/*
 * Turns how one person treats a Zoi into counts that fade with time, and those counts into a line
 * for the prompt, a stance and a loss of friendship. `read` finds what the newest run of texts
 * shows, `apply` counts it once per run, and `fact` picks the first grievance that is still fresh
 * and untold. `tell` then notes that count as told, and `nudge` takes its point at most once a
 * day. All of this state lives in the `TreatRecord` passed in, which is changed in place. Times
 * are in game minutes.
 */
import { sentAt } from '../../../src/chatkit/thread/rules/days';
import { clamp } from '../../../src/core/basics/numbers';
import type { TreatBrain, TreatFindings, TreatItem, TreatRecord } from '../../../src/core/brain/treat';
import { gamePage } from '../../host/game-page';
import { DAY_MINUTES } from '../../world/calendar';
import { firstWord } from '../words';

interface Count {
  /**
   * The weight as it stood at `at`. It may be a fraction, since faded earlier weight is carried
   * over.
   */
  n: number;
  at: number;
  by: string;
  /** What was counted last, so that it never counts again. */
  mark?: string;
}

/**
 * `told` holds, by kind, the `at` of the count that was last told. `nudgedOn` is one day shared by
 * all kinds.
 */
type Counts = Partial<Record<string, Count>> & { told?: Record<string, number>; nudgedOn?: number | null };

/** By kind, the weightiest first: the hours in which a count fades by half, and what the Zoi is told. */
const KINDS: Record<string, [hours: number, line: string]> = {
  hungUp: [24, '{them} hung up on you.'],
  ringDeclined: [12, 'You rang {them}, who declined the call.'],
  ringMissed: [6, "You rang {them}, who didn't pick up."],
  repeat: [3, '{them} keeps sending you the same thing.'],
  burst: [3, '{them} has sent you text after text without waiting for an answer.'],
  leftRead: [12, '{them} left your question unanswered for hours.'],
  quiet: [24, '{them} went quiet on you for days.'],
};

const HALF = Object.fromEntries(Object.entries(KINDS).map(([kind, [hours]]) => [kind, hours * 60]));

const STANCES: Record<string, string> = {
  easy: 'You do not mind, and may mention it lightly.',
  hurt: 'It stung a little, and you say so.',
  cold: 'You are short with them because of it.',
};

const BADGERING = ['burst', 'repeat'];
const COSTS_FRIENDSHIP = [...BADGERING, 'hungUp', 'ringDeclined'];
const FRESH_FROM = 0.4;
const BURST = { texts: 4, minutes: 10 };
const LATE_MINUTES = 180;
const COLD_BELOW = 0.3;
const HURT_BELOW = 0.9;
const QUIET_DAYS = 3;
const HANG_UP_SECS = 20;

const countsOf = (record: TreatRecord) => record as Counts;

/**
 * Halves the stored weight once per half-life without writing it back. A `repeat` counted once has
 * a half-life of 180 minutes: after 180 it weighs 0.5 and is fresh, after 360 it weighs 0.25 and
 * is not.
 */
function fresh(record: TreatRecord, kind: string, now: number) {
  const { n = 0, at = now } = countsOf(record)[kind] ?? {};
  const weight = n * 0.5 ** (Math.max(0, now - at) / (HALF[kind] ?? 1));
  return { weight, fresh: weight >= FRESH_FROM };
}

const count: TreatBrain['count'] = (record, kind, { now, by, n, mark }) => {
  const earlier = countsOf(record)[kind];
  if (mark && earlier?.mark === mark) return;
  // What is left of the earlier weight carries over if the same person did it; anybody else starts
  // from `n`. Two hang-ups 24 hours apart give 1 + 0.5 = 1.5.
  record[kind] = { n: n + (earlier?.by === by ? fresh(record, kind, now).weight : 0), at: now, by, mark };
};

/**
 * The order of `kinds` decides which grievance wins. One that was told stays silent until a new
 * count changes its `at`.
 */
const grievance = (record: TreatRecord, other: string, now: number, kinds = Object.keys(KINDS)) =>
  kinds.find((kind) => {
    const { [kind]: counted, told } = countsOf(record);
    return counted?.by === other && fresh(record, kind, now).fresh && told?.[kind] !== counted.at;
  });

/** Every finding is about the other's newest run of texts, which `mark` names. */
type Findings = TreatFindings & { mark?: string; burst?: boolean; repeat?: boolean };

/**
 * NaN when either time is missing, which makes every comparison in `read` false, so a finding that
 * needs that time is left out.
 */
const minutesBetween = (from?: TreatItem, to?: TreatItem): number =>
  (sentAt(to) ?? Number.NaN) - (sentAt(from) ?? Number.NaN);

const read: TreatBrain['read'] = (items, _now, { near }): Findings => {
  // The run starts after the Zoi's own last text. If there is none, `lastIndexOf` gives -1, the
  // run is the whole chat and `mine` is undefined, so neither `quiet` nor `leftRead` can be found.
  const from = items.map(({ mine }) => mine).lastIndexOf(true) + 1;
  const [mine, run] = [items[from - 1], items.slice(from)];
  const [first] = run;
  if (!first) return {};
  const words = run.map(({ t }) => t);
  const minutes = minutesBetween(mine, first);
  const days = Math.floor(minutes / DAY_MINUTES);
  return {
    mark: first.id ?? `${first.day} ${first.time}`,
    burst: run.length >= BURST.texts && minutesBetween(first, run.at(-1)) >= BURST.minutes,
    repeat: run.length > 2 && Boolean(near(words.slice(-1), words.slice(0, -1))?.length),
    ...(days >= QUIET_DAYS && { quiet: { by: 'me', days } }),
    ...(days < QUIET_DAYS && minutes >= LATE_MINUTES && mine?.t.includes('?') && { leftRead: { minutes } }),
  };
};

function stanceFor(friendship: number, roll: number): string {
  // At friendship 0 a roll below 0.3 is cold, one below 0.9 is hurt and the rest are easy.
  // Friendship 20 adds 0.2 to each roll.
  const goodwill = roll + friendship / 100;
  if (goodwill < COLD_BELOW) return 'cold';
  return goodwill < HURT_BELOW ? 'hurt' : 'easy';
}

export const treat = {
  HALF,
  STANCES: Object.keys(STANCES),
  stance: (_kind, { friendship = 0 }) => stanceFor(friendship, Math.random()),
  weights({ friendship = 0 }) {
    // The exact odds of what `stanceFor` rolls, so both must use the same bounds. Friendship 20
    // gives cold 0.1 and not easy 0.7, hence hurt 0.6 and easy 0.3.
    const [cold = 0, notEasy = 0] = [COLD_BELOW, HURT_BELOW].map((bound) =>
      clamp(bound - friendship / 100, 0, 1),
    );
    return { easy: 1 - notEasy, hurt: notEasy - cold, cold };
  },
  fresh,
  count,
  read,
  excluded: ({ asleep, young }) => (asleep && 'asleep') || (young && 'young') || '',
  lean: (stance) => (stance === 'cold' ? { maxTexts: 1 } : null),
  blockTerm: (record, now) => Number(BADGERING.some((kind) => fresh(record, kind, now).fresh)),

  apply(record, { mark, ...found }: Findings, { now, other }) {
    // A false finding is dropped here, as is one already counted under this run's mark, so reading
    // the same run again adds nothing.
    const isNew = (kind: string) => Reflect.get(found, kind) && countsOf(record)[kind]?.mark !== mark;
    const kinds = Object.keys(found).filter(isNew);
    for (const kind of kinds) count(record, kind, { now, by: other, n: 1, mark });
    return kinds;
  },

  fact(record, { now, other, otherName, friendship = 0, rnd = Math.random }) {
    const kind = grievance(record, other, now);
    if (!kind) return null;
    const stance = stanceFor(friendship, rnd());
    // The name is given by a function because `replace` would read a `$` sequence in a plain
    // string as a pattern.
    const what = KINDS[kind]?.[1].replace('{them}', () => firstWord(otherName));
    return {
      kind,
      stance,
      line: `${what} ${STANCES[stance]}`,
      n: Math.round(fresh(record, kind, now).weight),
    };
  },

  tell(record, kind) {
    const counts = countsOf(record);
    record.told = { ...counts.told, [kind]: counts[kind]?.at };
  },

  nudge(record, kind, { day, other }) {
    const { [kind]: counted, nudgedOn } = countsOf(record);
    // The day is noted only when a point is really taken, so a kind that costs nothing does not
    // use it up.
    if (!COSTS_FRIENDSHIP.includes(kind) || counted?.by !== other || nudgedOn === day) return null;
    record.nudgedOn = day;
    return { Friendship: -1 };
  },

  /** Ended within moments, with words already spoken. */
  hangup: ({ lines = [], secs = 0, endedBy }) =>
    lines.length > 0 && secs < HANG_UP_SECS && (endedBy === 'me' || endedBy === 'zoi')
      ? { by: endedBy }
      : null,

  reason: (record, { now, other, mine }) =>
    grievance(record, other, now, ['ringDeclined', 'ringMissed'])
      ? { id: 'missedCall', text: `You rang ${mine} earlier and got no answer, and wonder if all is well.` }
      : null,

  lastTextAt: (msgs) => sentAt(msgs.filter(({ k }) => k === 'text').at(-1)),

  firstHold(texts, { now, wait }) {
    if (gamePage().game.hushed) return true;
    // The Zoi's own opening texts since the other last wrote. Two or more hold back another, and a
    // single one does so until `wait` has passed. With none, the time falls back to -Infinity and
    // nothing is held.
    const unanswered = texts
      .slice(texts.map(({ mine }) => mine).lastIndexOf(false) + 1)
      .filter(({ first }) => first);
    return unanswered.length > 1 || now - (sentAt(unanswered[0]) ?? -Infinity) < wait;
  },
} satisfies TreatBrain;
