/*
 * Checks dayItems against one fixed household calendar around day 1005, and readableEvent against
 * a few ids. The calendar cases pick a day and swap some of the sources, and rows flattens the
 * resulting items into short strings, so one comparison covers both order and content.
 */
import { expect, it } from 'vitest';
import type { CalendarEvent } from '../../core/brain/modules';
import { readableEvent } from '../../world/event-names';
import { dayItems, type LiveCalendar, type Sources } from './items';

const HOUR = 60 * 6e8;

function event(id: string, hour: number, hours: number, more: Partial<CalendarEvent> = {}): CalendarEvent {
  const start = (1005 * 24 + hour) * HOUR;
  return {
    id,
    type: 'party',
    owner: '1',
    start,
    end: start + hours * HOUR,
    from: { day: 1005, hour, minute: 0 },
    ...more,
  };
}

/**
 * Dinner ends exactly at midnight, the birthday party runs on to 8 AM of day 1006, the wedding has
 * '1' neither as owner nor as member, and the picnic's id and start are in planned.
 */
const live: LiveCalendar = {
  events: [
    event('Dinner', 20, 4, { site: 'cafe' }),
    event('BirthdayParty', 12, 20, { owner: '2', members: ['1'], name: 'None' }),
    event('YearEndCelebration', 0, 24, { owner: '', type: 'holiday' }),
    event('Wedding', 10, 2, { owner: '2' }),
    event('Picnic', 11, 2),
  ],
  owner: '1',
  planned: { [`Picnic@${(1005 * 24 + 11) * 60}`]: true },
  dayAt: (ticks) => Math.floor(ticks / (24 * HOUR)),
  titles: new Map([['YearEndCelebration', 'Jahresende']]),
  sites: { cafe: 'Corner Cafe' },
};

const holidays = [{ id: 'Halloween', title: 'Halloween', days: ['Friday'], seasons: ['Fall'] }];

function rows(number: number, sources: Partial<Sources>): string[] {
  // The table says Fall and this day says Autumn, so the holiday case also relies on fallsOn
  // taking them for one season.
  const day = { number, weekday: 'Friday', season: 'Autumn' };
  const items = dayItems(day, { live, holidays, plans: [], reported: [], ...sources });
  return items.map(({ k, title, sub, when }) => [k, title, sub, when].filter(Boolean).join(' / '));
}

it("lists each of the Zoi's own events once, in the order of the day", () => {
  const plans = [{ status: 'agreed', title: 'Picnic', when: '11 AM', plan: { id: 'p', status: 'agreed' } }];
  // The calendar's picnic gives way to the plan's row, and the reported year-end name is dropped
  // because it matches an event already listed. Exam matches none and comes last.
  expect(rows(1005, { plans, reported: ['Year-end celebration', 'Exam'] })).toEqual([
    'event / Jahresende / All day',
    'bday / Birthday / 12:00 PM',
    'event / Dinner / Corner Cafe / 8:00 PM',
    'plan / Picnic / 11 AM',
    'event / Exam / All day',
  ]);
});

it('carries only an event that runs past midnight into the next day', () => {
  // Dinner's last tick, end - 1, still lies on day 1005, so it is missing here.
  expect(rows(1006, {})).toEqual(['bday / Birthday / All day']);
});

it("lets the table's holidays stand in without a live calendar", () => {
  expect(rows(1005, { live: null, reported: ['Halloween'] })).toEqual(['event / Halloween / All day']);
});

it.each([
  ['HighSchool_Exam', 'High school exam'],
  ['CalendarEvent_BirthdayParty', 'Birthday party'],
  ['EventfulBBQNight-2', 'Eventful bbq night 2'],
  [' NewYears ', "New Year's Day"],
])('reads the id %j as %j', (id, name) => expect(readableEvent(id)).toBe(name));
