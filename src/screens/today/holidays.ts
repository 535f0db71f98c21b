import { findList } from '../../core/answer';
import { call } from '../../core/command';
import type { CalendarEventRow } from '../../core/commands/town';
import { readableEvent } from '../../world/event-names';
import { todayCard } from './changed';
import type { Holiday } from './items';

const NO_TRANSLATION = /missing string/i;

/** The game's table of calendar events, read once while the game answers. */
export const eventTable = {
  /** Null until it is read. */
  holidays: null as Holiday[] | null,
  /** The names in the game's language, by event id: parties and school days as well as holidays. */
  titles: new Map<string, string>(),
};

let reading = false;

const idOf = (row: CalendarEventRow): string => String(row.iD || row._row_name || '');

async function titlesOf(rows: CalendarEventRow[]): Promise<Map<string, string>> {
  const named = rows.flatMap((row) =>
    row.calendarEventNameTextId ? [{ id: idOf(row), key: row.calendarEventNameTextId }] : [],
  );
  if (named.length === 0) return new Map();
  const texts = await call('l10n.get', { keys: JSON.stringify(named.map(({ key }) => key)) });
  const titles = named.map(({ id, key }) => [id, String(texts?.[key] ?? '').trim()] as const);
  return new Map(titles.filter(([, title]) => title && !NO_TRANSLATION.test(title)));
}

function holidayOf(row: CalendarEventRow, titles: Map<string, string>): Holiday | [] {
  const id = idOf(row);
  const days = (row.calendarEventSchedules ?? []).flatMap(({ dayOfWeek }) => dayOfWeek || []);
  const seasons = row.seasonTypes ?? [];
  if (row.calendarEventType !== 'Holiday' || days.length === 0 || seasons.length === 0) return [];
  return { id, seasons, days, title: titles.get(id) ?? readableEvent(id) };
}

export async function loadHolidays(): Promise<void> {
  if (eventTable.holidays || reading) return;
  reading = true;
  try {
    const table = await call('data.table_get_all', { alias: 'CalendarEvent' });
    const rows = ((findList(table) ?? []) as CalendarEventRow[]).filter(idOf);
    eventTable.titles = await titlesOf(rows);
    eventTable.holidays = rows.flatMap((row) => holidayOf(row, eventTable.titles));
    todayCard.changed();
  } catch {
    // The table stays unread, and the next drawing asks again.
  } finally {
    reading = false;
  }
}

/** The first read may have met a game that was away, as it always does in the phone app. */
export function readHolidaysAgain(): Promise<void> {
  if (eventTable.holidays?.length === 0) eventTable.holidays = null;
  return loadHolidays();
}
