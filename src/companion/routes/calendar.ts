/** The hub's live calendar and plans. The hub reads them at every drawing, so an answer serves for a while. */
import { DAY_MINUTES, msSince } from '../../core/basics/numbers';
import { isRecord } from '../../core/basics/text';
import type { CalendarBrain, CalendarRead, PhoneCalendar, PlansBrain } from '../../core/brain/modules';
import { clock } from '../../core/session';
import { todayCard } from '../../screens/today/changed';
import { link } from '../link';
import { tellNow } from '../outbox/changes';
import { keep, keptFor } from './kept-answers';

const CAL_MS = 15_000;
const TICKS_MIN = 6e8;
const TICKS_DAY = DAY_MINUTES * TICKS_MIN;

/** The Zoi and the game day last asked for, and the request while it is out. */
const nobodyAsked = () => ({
  who: '',
  day: null as number | null,
  at: -Infinity,
  out: null as Promise<CalendarRead> | null,
});
/** The last answer, and the Zoi that it was for. */
const noAnswer = () => ({
  who: '',
  res: null as CalendarRead | null,
  plans: [] as PhoneCalendar['plans'],
  planned: {} as Record<string, unknown>,
});

const [asked, last] = [nobodyAsked(), noAnswer()];

export function forgetCalendar(): void {
  Object.assign(asked, nobodyAsked());
  Object.assign(last, noAnswer());
}

function show(who: string, { res, plans, planned }: PhoneCalendar): void {
  const rows = Array.isArray(plans) ? plans.filter((row) => isRecord(row?.plan)) : [];
  const samePlans = JSON.stringify(rows) === JSON.stringify(last.plans);
  Object.assign(last, { who, res, plans: rows, planned: planned ?? {} });
  if (!samePlans) todayCard.changed();
}

/** While the game has not answered in this run of the app, its last answer in an earlier one serves. */
function lastOrUnknown(who: string, why: string): CalendarRead {
  const { calendar } = keptFor(who);
  if (!last.res && calendar?.res) show(who, calendar);
  return last.res ?? { state: 'unknown', why };
}

async function askCalendar(who: string): Promise<CalendarRead> {
  try {
    const answer = await link.request('calendar', { id: who });
    if (!answer?.res) return lastOrUnknown(who, 'the game did not say');
    if (asked.who !== who) return answer.res;
    if (JSON.stringify(answer) !== JSON.stringify(keptFor(who).calendar)) keep(who, { calendar: answer });
    show(who, answer);
    return answer.res;
  } catch {
    return lastOrUnknown(who, 'the game is away');
  }
}

async function read(zoi: string): Promise<CalendarRead> {
  const who = String(zoi);
  const day = clock.dayNum;
  const isAsked = asked.who === who && asked.day === day;
  if (isAsked && asked.out) return asked.out;
  if (isAsked && last.who === who && last.res && msSince(asked.at) < CAL_MS) return last.res;
  const out = askCalendar(who);
  Object.assign(asked, { who, day, at: Date.now(), out });
  const res = await out;
  if (asked.out === out) asked.out = null;
  return res;
}

/** It goes at once, and comes back if the game did not take it. */
async function callOff(id: string): Promise<void> {
  const before = last.plans;
  last.plans = before.filter(({ plan }) => String(plan.id) !== id);
  const left = last.plans;
  const { ok } = await tellNow('plan.cancel', { id });
  asked.at = -Infinity;
  if (ok || last.plans !== left) return;
  last.plans = before;
  todayCard.changed();
}

/** Null without a day. */
function ticksAt(day: number, hour: number, minute: number): number;
function ticksAt(day: unknown, hour?: unknown, minute?: unknown): number | null {
  if (typeof day !== 'number') return null;
  return day * TICKS_DAY + ((Number(hour) || 0) * 60 + (Number(minute) || 0)) * TICKS_MIN;
}

export const calendar: CalendarBrain = {
  read,
  ticksAt,
  at(ticks) {
    const day = Math.floor(ticks / TICKS_DAY);
    const minutes = Math.floor((ticks - day * TICKS_DAY) / TICKS_MIN);
    return { day, hour: Math.floor(minutes / 60), minute: minutes % 60 };
  },
};

export const plans: PlansBrain = {
  forDay: (zoi, day) => (String(zoi) === last.who ? last.plans.filter((row) => row.day === day) : []),
  gameKeys: () => last.planned,
  /** A card's Plans section is the game's only. */
  forPerson: () => [],
  cancel(id) {
    void callOff(String(id));
    return true;
  },
};
