/*
 * Answers the phone app's calendar requests from the calendar module and the game's own plans, and
 * passes on its wish to call a plan off. The plans cover a window of days around today.
 */
import type { PhoneCalendar } from '../../core/brain/modules';
import { call } from '../../core/command';
import { services } from '../../core/services';
import { clock, session } from '../../core/session';
import { readCalendar } from '../../screens/today/live-calendar';
import { callOffPlan, plansOn } from '../../screens/today/plans';

const DAYS_AROUND = 7;

/**
 * On day 100 this runs from 93 to 107, fifteen days with today in the middle.
 */
function plansAround(zoi: string, today: number): PhoneCalendar['plans'] {
  const days = Array.from({ length: 2 * DAYS_AROUND + 1 }, (_, n) => today - DAYS_AROUND + n);
  return days.flatMap((day) =>
    plansOn(zoi, day).map(({ status, title, place, when, plan }) => ({
      day,
      status,
      title,
      place,
      when,
      plan: { id: plan.id, status: plan.status },
    })),
  );
}

/** What the phone app's Today card needs; null for anybody but the played Zoi. */
export async function calendarForPhone(id: string | number): Promise<PhoneCalendar | null> {
  const calendar = services.HalcyraCalendar;
  const zoi = String(id);
  const today = clock.dayNum;
  // Today is compared with null, so a day numbered 0 still counts as read.
  if (!calendar || zoi !== session.ownerId || today === null) return null;
  const res = await readCalendar(calendar, zoi, call);
  return { res, plans: plansAround(zoi, today), planned: services.HalcyraPlans?.gameKeys?.() ?? {} };
}

export const planCancelFromPhone = (id: string | number): { ok: boolean } => ({
  ok: callOffPlan(String(id)),
});
