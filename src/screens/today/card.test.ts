// @vitest-environment happy-dom
import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { loadPage } from '../../../tests/support/page';
import type { CalendarRead, PlanItem } from '../../core/brain/modules';
import { host, type ModHost } from '../../core/host-env';
import { publish } from '../../core/services';
import { session } from '../../core/session';
import { calendarForPhone } from '../../game/api/calendar';
import { hubToday, installToday } from './card';

/**
 * Answers by command name. The translation is a missing entry, so the holiday's title has to come
 * from its id: 'BlossomDay' becomes 'Blossom day'.
 */
const ANSWERS: Record<string, unknown> = {
  'data.table_get_all': [
    {
      _row_name: 'BlossomDay',
      calendarEventNameTextId: 'blossom',
      calendarEventType: 'Holiday',
      calendarEventSchedules: [{ dayOfWeek: 'Friday' }],
      seasonTypes: ['Spring'],
    },
  ],
  'l10n.get': { blossom: '<MISSING STRING TABLE ENTRY>' },
};

const plan = (id: string): PlanItem => ({
  status: 'agreed',
  title: id,
  when: '7 PM',
  plan: { id, status: 'agreed' },
});
/**
 * Plans by day number, whoever owns them.
 */
let plans: Map<number, PlanItem[]>;
const read = vi.fn<() => Promise<CalendarRead>>();
const save = vi.fn();

const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];
const texts = (selector: string) => all(selector).map(({ textContent }) => textContent);
const tap = (selector: string, nth = 0) => all(selector)[nth]?.click();

/**
 * Advancing by 0 ms lets the reads that hubToday starts, but does not wait for, settle before the
 * test looks.
 */
async function draw(): Promise<void> {
  hubToday();
  await vi.advanceTimersByTimeAsync(0);
}

// Once for all tests, since it joins ports and timers that live as long as the modules do. The
// event table and the card's pick outlast a test in the same way.
beforeAll(installToday);

beforeEach(() => {
  vi.useFakeTimers();
  loadPage();
  plans = new Map();
  read.mockResolvedValue({ state: 'unknown' });
  host.wf = { cli: (command) => ANSWERS[command], save } as Partial<ModHost> as ModHost;
  // The calendar's clock stands on the same day 1003 as the session's below.
  publish('HalcyraCalendar', { read, ticksAt: () => 0, at: () => ({ day: 1003, hour: 0, minute: 0 }) });
  publish('HalcyraPlans', { forDay: (_, day) => plans.get(day) ?? [], cancel: () => plans.delete(1003) });
  session.ownerId = '1';
  Object.assign(session.clock, { dayNum: 1003, day_of_week: 'Wednesday', season: 'Spring' });
});

it('shows the tapped day until the game day changes', async () => {
  await draw();
  // The strip runs from Monday to Sunday. Wednesday is day 4, and Sunday is already day 1 because
  // the season ends with day 7.
  expect(texts('.week-box')).toEqual(['2', '3', '4', '5', '6', '7', '1']);
  tap('.week-day', 4);
  expect(texts('.today-top span, .today-title')).toEqual(['FRIDAY', 'Fri · Spring 6', 'Blossom day']);
  // The pick was made on day 1003, so the new day number drops it and the card goes back to today.
  Object.assign(session.clock, { dayNum: 1004, day_of_week: 'Thursday' });
  await draw();
  expect(texts('.today-top span, .today-title')).toEqual(['TODAY', 'Thu · Spring 5', 'Nothing on today']);
});

it('asks before it calls a plan off, and a clock read leaves the question standing', async () => {
  plans.set(1003, [plan('Dinner')]);
  await draw();
  tap('.today-row');
  // The second pill turns the question down: the pills go and the plan stays.
  tap('.today-pill', 1);
  expect(texts('.today-pill')).toEqual([]);
  tap('.today-row');
  // Nothing that the signature covers has changed, so the card is not rebuilt and the open
  // question survives.
  await draw();
  tap('.today-pill', 0);
  // The tap does not remove the plan at once; that happens within the time advanced below.
  expect(plans.size).toBe(1);
  await vi.advanceTimersByTimeAsync(270);
  expect(texts('.today-title')).toEqual(['Nothing on today']);
  expect(save).toHaveBeenCalledOnce();
});

it("never shows one Zoi's calendar to the next", async () => {
  const gala = { id: 'Gala', type: 'festival', start: 0, end: 1, from: { day: 1003, hour: 0, minute: 0 } };
  read.mockResolvedValueOnce({ state: 'ok', events: [gala] });
  hubToday();
  // The owner changes while the first Zoi's read is still pending, so its answer arrives too late
  // to be shown.
  session.ownerId = '2';
  await vi.advanceTimersByTimeAsync(0);
  expect(texts('.today-title')).toEqual(['Nothing on today']);
});

it("gives the phone app a week of plans either way, and only the played Zoi's", async () => {
  // Day 995 lies 8 days before 1003 and is left out; day 1010 lies exactly 7 days after and is
  // still in.
  plans.set(995, [plan('long ago')]).set(1010, [plan('next week')]);
  // The owner may be given as a number, though the session holds text.
  expect((await calendarForPhone(1))?.plans).toEqual([{ day: 1010, ...plan('next week') }]);
  expect(await calendarForPhone('2')).toBeNull();
});
