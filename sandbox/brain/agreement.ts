import { capitalised } from '../../src/chatkit/words';
import {
  type Activity,
  activityIn,
  agrees,
  callsOff,
  changesPlan,
  clockIn,
  dayIn,
  invites,
  isPlanning,
  type Meeting,
  placeIn,
  planMeant,
  refuses,
  saysWhen,
  suggestsTime,
  whenIn,
} from '../ai/character/invitations';
import type { Sentence } from '../ai/character/topic';
import { plainOf, sentenceOf, sentencesIn } from '../ai/character/words';
import { DAY_MINUTES, minuteCount } from '../world/calendar';
import { PLACES } from '../world/places';
import type { Appointment } from '../world/world';

/** Texts of two people in the order in which they were sent, and their plans, the next one first. */
export interface Exchange {
  /** By either of them, earlier on the same day. */
  before: string[];
  asked: string[];
  answered: string[];
  plans: Appointment[];
  /** Plans that they called off. These can get another day. */
  dropped: Appointment[];
}

type Draft = Omit<Appointment, 'id' | 'people'>;

export interface Agreement {
  /** The plan that is moved or called off. */
  old?: Appointment;
  next?: Draft;
  place?: Meeting;
}

const sentencesOf = (texts: string[]): Sentence[] =>
  texts.flatMap(sentencesIn).map((written) => sentenceOf(written));

const dayOf = ({ start }: Draft): number => Math.floor(start / DAY_MINUTES);

const isFor =
  (activity: Activity | undefined) =>
  ({ what }: Draft): boolean =>
    activity !== undefined && activityIn(plainOf(what)) === activity;

const together = (sentences: Sentence[], earlier: string): string =>
  [...sentences.map(({ plain }) => plain).reverse(), earlier].filter(Boolean).join('\n');

/** What was suggested, and neither settled nor refused since. The newest words come first. */
const openIdea = (before: string[]): string =>
  before.reduce((idea, text) => {
    if (refuses(text) || (whenIn(idea) && agrees(text))) return '';
    const more = sentencesOf([text]).filter(
      ({ plain, written }) => isPlanning([written]) || (idea && saysWhen(plain)),
    );
    return together(more, idea);
  }, '');

const firstDraft = ([, name, doing, at, usualHour]: Activity, today: number): Draft => ({
  what: capitalised(name),
  doing,
  site: PLACES[at],
  start: minuteCount(today, usualHour, 0),
});

function madeOrMoved(talk: Exchange, minute: number): Agreement | null {
  const { before, asked, answered, plans, dropped } = talk;
  const today = Math.floor(minute / DAY_MINUTES);
  const open = openIdea(before);
  const suggestions = sentencesOf(asked).filter(
    (one) => suggestsTime(one, before) || (invites(one) && activityIn(one.plain)),
  );
  const isYes = suggestions.length > 0 ? answered.some(agrees) : whenIn(open) && asked.some(agrees);
  if (!isYes || answered.some(refuses)) return null;

  const words = together(suggestions, open);
  const [activity, day] = [activityIn(words), dayIn(words, today)];
  const moves = !open && (!activity || suggestions.some(changesPlan));
  const old = moves
    ? planMeant([...before, ...asked], [...plans, ...dropped])
    : plans.filter(isFor(activity)).find((plan) => day === undefined || dayOf(plan) === day);
  const draft = old ?? (activity && firstDraft(activity, today));
  if (!draft) return null;
  const { what, doing, site } = draft;
  const usual = draft.start % DAY_MINUTES;
  const clock = clockIn(words, usual / 60);
  const start = (day ?? dayOf(draft)) * DAY_MINUTES + (clock ?? usual);
  const isNew = (day ?? clock) !== undefined && start > minute && start !== old?.start;
  return isNew ? { old, next: { what, doing, site, start }, place: placeIn(words) } : null;
}

function calledOff({ before, asked, plans }: Exchange, minute: number): Agreement | null {
  const excuse = sentencesOf(asked).find(callsOff);
  if (!excuse) return null;
  const day = dayIn(excuse.plain, Math.floor(minute / DAY_MINUTES));
  const then = plans.filter((plan) => day === undefined || dayOf(plan) === day);
  const old = planMeant([...before, ...asked], then);
  return old ? { old } : null;
}

/** What two people have just agreed on. */
export const agreementIn = (talk: Exchange, minute: number): Agreement | null =>
  madeOrMoved(talk, minute) ?? calledOff(talk, minute);
