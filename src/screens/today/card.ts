/*
 * Draws the Today card of the hub: a strip of seven days and the list for one of them. hubToday is
 * the way in: it starts the reads of the holidays and the live calendar without waiting, then
 * draws from what is already there. When a source reports a change, redrawToday empties the
 * signature and draws again if the hub is open. A tap on a day stores a pick and takes the same
 * path.
 */
import { route } from '../../chrome/screens';
import { guarded } from '../../core/async';
import { $, el, setText } from '../../core/basics/dom';
import { clockRead, gameBack } from '../../core/lifecycle';
import { clock } from '../../core/session';
import { onTimer } from '../../core/timers';
import { view } from '../../core/view';
import { todayCard } from './changed';
import { calObserve, hubDate } from './date';
import { dayKey, hubDayItems } from './day';
import { eventTable, loadHolidays, readHolidaysAgain } from './holidays';
import type { DayItem } from './items';
import { refreshLiveCal } from './live-calendar';
import { emptyRow, itemRow } from './row';
import { shortName, stripIndex, WEEK_DAYS } from './week';

/** Two days of the strip; -1 for one that is unknown. */
interface Days {
  today: number;
  picked: number;
}

const card = {
  /** The day that the player tapped, and the game day on which they did. */
  pick: null as { index: number; on: number | string } | null,
  /** What the last drawing showed. It is asked to draw at every clock read, and mostly need not. */
  signature: '',
};

/**
 * With today at 2 and the index at 4, this asks for the date two days ahead. An unknown today
 * gives no dates at all.
 */
const dateAt = (index: number, today: number) => (today < 0 ? null : hubDate(index - today));

function drawHead({ today, picked }: Days): void {
  const name = WEEK_DAYS[picked] ?? '';
  const date = dateAt(picked, today);
  setText($('hub-today-head'), picked === today ? 'TODAY' : name.toUpperCase());
  setText($('hub-today-date'), shortName(name) + (date ? ` · ${date.season || 'Day'} ${date.n}` : ''));
}

function dayCell(name: string, index: number, { today, picked }: Days): HTMLElement {
  const date = dateAt(index, today);
  const box = el('span', 'week-box', String(date?.n ?? name.slice(0, 2)));
  box.classList.toggle('is-today', index === today);
  box.classList.toggle('is-picked', index === picked);
  // The dot asks for the items of its own day, not of the picked one.
  const dot = el('span', hubDayItems(index, today).length > 0 ? 'week-dot is-on' : 'week-dot');
  const cell = el('button', 'week-day');
  // Without a date the box has the day's first letters itself.
  if (date) cell.append(el('span', 'week-letter', name.charAt(0)));
  cell.append(box, dot);
  cell.addEventListener('click', () => {
    // The day goes with the pick, so that drawDay can tell when it is out of date.
    card.pick = { index, on: dayKey() };
    hubToday();
  });
  return cell;
}

function rowsOf(items: DayItem[], { today, picked }: Days): HTMLElement[] {
  const day = shortName(WEEK_DAYS[picked] ?? '');
  if (items.length > 0) return items.map((item) => itemRow(item, day));
  return [emptyRow(picked === today ? 'Nothing on today' : `Nothing to show for ${day}`)];
}

function signatureOf(items: DayItem[], { today, picked }: Days): string {
  // An unread table counts as -1 and an empty one as 0, so the end of the read changes the
  // signature even when it finds no holidays.
  const holidays = eventTable.holidays?.length ?? -1;
  const titles = items.map(({ title }) => title).join('|');
  // Titles come from the picked day alone. A change that shows elsewhere on the strip gets drawn
  // through redrawToday, which empties the signature.
  return [today, picked, clock.dayNum, clock.season, clock.seasonLen, holidays, titles].join('~');
}

function fill(box: HTMLElement, children: HTMLElement[]): void {
  box.textContent = '';
  box.append(...children);
}

/** True once the card shows the day. */
function drawDay(): boolean {
  // A pick holds for the game day on which it was made; after that the card follows today again.
  if (card.pick?.on !== dayKey()) card.pick = null;
  const today = stripIndex(clock.day_of_week);
  // With no pick and an unknown weekday both are -1, and the list gets its empty row.
  const days = { today, picked: card.pick?.index ?? today };
  const items = hubDayItems(days.picked, today);
  const signature = signatureOf(items, days);
  // Skipping keeps the rows in place, and with them a question that the player has open. The look
  // at firstChild matters after a failed drawing: hubToday then empties the list, and the next
  // call must draw although the signature is the same.
  if (signature === card.signature && $('hub-today').firstChild) return true;
  card.signature = signature;
  drawHead(days);
  fill(
    $('hub-week'),
    WEEK_DAYS.map((name, index) => dayCell(name, index, days)),
  );
  fill($('hub-today'), rowsOf(items, days));
  return true;
}

export function hubToday(): void {
  // Once the table is read, this returns at once, so the redraw that its arrival sets off does not
  // start another read.
  void loadHolidays();
  void refreshLiveCal();
  // Without an answer from the brain, what stands there may be another Zoi's day.
  if (!guarded('calendar', 'drawing the day', drawDay)) fill($('hub-today'), []);
}

function redrawToday(): void {
  // Emptied on other screens too, so the next visit to the hub draws afresh.
  card.signature = '';
  if (route.screen === 'hub') hubToday();
}

export function installToday(): void {
  todayCard.join({ changed: redrawToday });
  clockRead.on('learn the season', calObserve);
  gameBack.on('read the holidays', readHolidaysAgain);
  onTimer(
    'live calendar',
    () => refreshLiveCal(true),
    () => view.panelOpen,
  );
}
