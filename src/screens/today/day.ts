import { clock, session } from '../../core/session';
import { readableEvent } from '../../world/event-names';
import { hubDate } from './date';
import { eventTable } from './holidays';
import { type DayItem, dayItems } from './items';
import { liveCalendar } from './live-calendar';
import { plansOn } from './plans';
import { WEEK_DAYS } from './week';

/** Changes when the game's day does, even while the running day is unknown. */
export const dayKey = (): number | string => clock.dayNum ?? clock.day_of_week;

let seenToday = { day: '' as number | string, names: new Set<string>() };

/** The clock names an event only while it lasts; the card keeps it until the day ends. */
function todayEvents(): string[] {
  if (seenToday.day !== dayKey()) seenToday = { day: dayKey(), names: new Set() };
  for (const name of clock.event.split(/[,;|]/).map(readableEvent)) if (name) seenToday.names.add(name);
  return [...seenToday.names];
}

/** What is on the strip's day `index` when today is its day `today`; nothing while either is unknown. */
export function hubDayItems(index: number, today: number): DayItem[] {
  const weekday = WEEK_DAYS[index];
  if (!weekday || today < 0) return [];
  const offset = index - today;
  const number = clock.dayNum === null ? null : clock.dayNum + offset;
  return dayItems(
    { number, weekday, season: hubDate(offset)?.season ?? '' },
    {
      live: liveCalendar(),
      plans: session.ownerId && number !== null ? plansOn(session.ownerId, number) : [],
      holidays: eventTable.holidays ?? [],
      reported: offset === 0 ? todayEvents() : [],
    },
  );
}
