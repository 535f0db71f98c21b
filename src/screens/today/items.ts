import { twelveHour } from '../../core/basics/text';
import type { CalendarEvent, PlanItem } from '../../core/brain/modules';
import { holidayKey, readableEvent } from '../../world/event-names';
import { isAutumn } from './season';

/** One row of the card. */
export interface DayItem {
  k: 'event' | 'bday' | 'plan';
  title: string;
  /** A place, or empty. */
  sub: string;
  when: string;
  plan?: PlanItem['plan'];
}

/** A row of the game's holiday table: it falls on those weekdays of those seasons. */
export interface Holiday {
  id: string;
  seasons: string[];
  days: string[];
  title: string;
}

/** The household's calendar as the game keeps it, and what it takes to read it. */
export interface LiveCalendar {
  events: readonly CalendarEvent[];
  owner: string;
  /** The events that a plan of ours made, by id and start; the plan stands for them. */
  planned: Record<string, unknown>;
  dayAt(ticks: number): number | undefined;
  /** In the game's language, by event id and by site id. */
  titles: ReadonlyMap<string, string>;
  sites: Record<string, string>;
}

export interface Day {
  /** The running day; null while it is unknown. */
  number: number | null;
  weekday: string;
  season: string;
}

/** Everything that may say what is on one day. */
export interface Sources {
  live: LiveCalendar | null;
  plans: readonly PlanItem[];
  /** They stand in while there is no live calendar. */
  holidays: readonly Holiday[];
  /** The names that the game clock gave on this day. */
  reported: readonly string[];
}

const TICKS_A_MINUTE = 6e8;
const ALL_DAY = 'All day';

/** On a 12-hour clock, whatever the game's own format. */
const hubClockText = twelveHour;

const isForEveryone = ({ type }: CalendarEvent): boolean => type === 'holiday' || type === 'festival';

function isListed(event: CalendarEvent, day: number, { owner, planned, dayAt }: LiveCalendar): boolean {
  if (`${event.id}@${Math.round(event.start / TICKS_A_MINUTE)}` in planned) return false;
  if (!isForEveryone(event) && event.owner !== owner && !event.members?.includes(owner)) return false;
  // An event that ends at midnight does not reach the next day.
  return event.from.day <= day && day <= (dayAt(Math.max(event.start, event.end - 1)) ?? event.from.day);
}

function eventItem(event: CalendarEvent, day: number, { titles, sites }: LiveCalendar): DayItem {
  const { id, name, from, site = '' } = event;
  const birthday = event.type === 'birthday' || /birthday/i.test(id);
  const unnamed = birthday ? 'Birthday' : (titles.get(id) ?? readableEvent(id));
  return {
    k: birthday ? 'bday' : 'event',
    title: name && name !== 'None' ? name : unnamed,
    sub: sites[site] ?? '',
    when: isForEveryone(event) || from.day !== day ? ALL_DAY : hubClockText(from.hour, from.minute),
  };
}

function fallsOn({ days, seasons }: Holiday, { weekday, season }: Day): boolean {
  const names = [season.toLowerCase(), ...(isAutumn(season) ? ['fall'] : [])];
  return (
    season !== '' && days.includes(weekday) && seasons.some((name) => names.includes(name.toLowerCase()))
  );
}

const allDay = (title: string): DayItem => ({ k: 'event', title, sub: '', when: ALL_DAY });

const planItem = ({ title, place, when, plan }: PlanItem): DayItem => ({
  k: 'plan',
  title,
  sub: place ?? '',
  when: when ?? '',
  plan,
});

function liveRows({ number }: Day, live: LiveCalendar | null): { id: string; item: DayItem }[] {
  if (!live || number === null) return [];
  return live.events
    .filter((event) => isListed(event, number, live))
    .sort((a, b) => a.start - b.start)
    .map((event) => ({ id: event.id, item: eventItem(event, number, live) }));
}

/** What is on a day: the calendar's events, the plans, the holidays, and whatever only the clock has named. */
export function dayItems(day: Day, { live, plans, holidays, reported }: Sources): DayItem[] {
  const events = liveRows(day, live);
  const fromTable = (live ? [] : holidays)
    .filter((holiday) => fallsOn(holiday, day))
    .map(({ id, title }) => ({ id, item: allDay(title) }));
  const seen = new Set([...events, ...fromTable].flatMap(({ id, item }) => [id, item.title]).map(holidayKey));
  return [
    ...events.map(({ item }) => item),
    ...plans.map(planItem),
    ...fromTable.map(({ item }) => item),
    ...reported.filter((name) => !seen.has(holidayKey(name))).map(allDay),
  ];
}
