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
  isFor,
  isPlanning,
  type Meeting,
  placeIn,
  planMeant,
  refuses,
  saysHour,
  saysWhen,
  suggestsTime,
  whenIn,
} from '../ai/character/invitations';
import type { Sentence } from '../ai/character/topic';
import { sentencesOf } from '../ai/character/words';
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

/** The newest words come first, since the first day and hour count. */
const together = (sentences: Sentence[], earlier: string): string =>
  [...sentences.map(({ plain }) => plain).reverse(), earlier].filter(Boolean).join('\n');

/** What was suggested, and neither settled nor refused since. */
const openIdea = (before: string[]): string =>
  before.reduce((idea, text) => {
    if (refuses(text) || (whenIn(idea) && agrees(text))) return '';
    const more = sentencesOf(text).filter(
      ({ plain, written }) => isPlanning([written]) || (idea && saysWhen(plain)),
    );
    return together(more, idea);
  }, '');

const dayOf = ({ start }: Draft): number => Math.floor(start / DAY_MINUTES);

/** Those on the day that the words name, if they name one. */
const onDayIn = (words: string, today: number, plans: Appointment[]): Appointment[] => {
  const day = dayIn(words, today);
  return plans.filter((plan) => day === undefined || dayOf(plan) === day);
};

const firstDraft = ({ name, doing, at, usualHour }: Activity, today: number): Draft => ({
  what: capitalised(name),
  doing,
  site: PLACES[at],
  start: minuteCount(today, usualHour, 0),
});

/** The draft's start, but for what the words say of day and hour. Without an hour it is never in the past. */
function startIn(words: string, draft: Draft, minute: number): number {
  const usual = draft.start % DAY_MINUTES;
  const day = dayIn(words, Math.floor(minute / DAY_MINUTES)) ?? dayOf(draft);
  const start = day * DAY_MINUTES + (clockIn(words, usual / 60) ?? usual);
  return start > minute || saysHour(words) ? start : (Math.floor(minute / 60) + 1) * 60;
}

/** To say a plan's time back suggests nothing new. */
const isPlanned = (idea: string, minute: number, plans: Appointment[]): boolean =>
  plans.some((plan) => isFor(activityIn(idea))(plan) && startIn(idea, plan, minute) === plan.start);

function madeOrMoved(talk: Exchange, minute: number): Agreement | null {
  const { before, asked, answered, plans, dropped } = talk;
  const today = Math.floor(minute / DAY_MINUTES);
  const idea = openIdea(before);
  const open = isPlanned(idea, minute, plans) ? '' : idea;
  const suggestions = asked
    .flatMap((text) => sentencesOf(text))
    .filter(
      (one, at, all) =>
        suggestsTime(one, [...before, ...all.slice(0, at).map(({ written }) => written)]) ||
        (invites(one) && activityIn(one.plain)),
    );
  const isYes = suggestions.length > 0 ? answered.some(agrees) : asked.some(agrees);
  const words = together(suggestions, open);
  if (!whenIn(words) || !isYes || answered.some(refuses)) return null;

  const activity = activityIn(together(suggestions, '')) ?? activityIn(open);
  const moves = !open && (!activity || suggestions.some(changesPlan));
  const old = moves
    ? planMeant([...before, ...asked], [...plans, ...dropped])
    : onDayIn(words, today, plans).find(isFor(activity));
  const draft = old ?? (activity && firstDraft(activity, today));
  const start = draft && startIn(words, draft, minute);
  if (!start || start <= minute || start === old?.start) return null;
  return { old, next: { ...draft, start }, place: placeIn(words) };
}

function calledOff({ before, asked, plans }: Exchange, minute: number): Agreement | null {
  const excuse = asked.flatMap((text) => sentencesOf(text)).find(callsOff);
  const today = Math.floor(minute / DAY_MINUTES);
  const old = excuse && planMeant([...before, ...asked], onDayIn(excuse.plain, today, plans));
  return old ? { old } : null;
}

/** What two people have just agreed on. */
export const agreementIn = (talk: Exchange, minute: number): Agreement | null =>
  madeOrMoved(talk, minute) ?? calledOff(talk, minute);
