import { DAY_MINUTES } from '../../../core/basics/numbers';
import { pad2, WEEKDAYS } from '../../../core/basics/text';

/** The game clock, as far as it is known. */
export interface Now {
  day?: number | null;
  weekday?: string;
  hour?: number | null;
  minute?: number | null;
}

export interface Dated {
  /** "HH:MM" on a 24-hour clock. */
  time?: string | null;
  /** The game's running day number. */
  day?: number | null;
}

type DayPart = 'night' | 'morning' | 'afternoon' | 'evening';

const MOVED_ON_TEXTS = 8;
const MOVED_ON_MINUTES = 180;

/** Each part with the hour at which it ends; the night also has the hours after the last. */
const DAY_PARTS: readonly (readonly [DayPart, until: number])[] = [
  ['night', 5],
  ['morning', 12],
  ['afternoon', 17],
  ['evening', 21],
];

const isNumber = (value: unknown): value is number => typeof value === 'number';

const partOf = (hour: number): DayPart => DAY_PARTS.find(([, until]) => hour < until)?.[0] ?? 'night';

/** Thousands of texts share the few times that a day has, so each is read once. */
const timesRead = new Map<Dated['time'], number>();

function readTime(time: Dated['time']): number | null {
  const read = /^(\d{1,2}):(\d{2})$/.exec(time ?? '');
  if (!read) return null;
  const minutes = Number(read[1]) * 60 + Number(read[2]);
  timesRead.set(time, minutes);
  return minutes;
}

const minutesOf = (time: Dated['time']): number | null => timesRead.get(time) ?? readTime(time);

/** The game minute at which a text was sent, when it has both a day and a time. */
export function sentAt(text: Dated | null | undefined): number | null {
  const minutes = minutesOf(text?.time);
  return minutes !== null && isNumber(text?.day) ? text.day * DAY_MINUTES + minutes : null;
}

function weekdayBefore(now: Now, daysAgo: number): string | undefined {
  const today = WEEKDAYS.indexOf(now.weekday ?? '');
  return today < 0 ? undefined : WEEKDAYS[(((today - daysAgo) % 7) + 7) % 7];
}

/** "Today", "Yesterday", "Tuesday", "Monday · 9 days ago". */
export function dayLabel(day: number, now?: Now | null): string {
  if (!isNumber(now?.day)) return `Day ${day}`;
  const ago = now.day - day;
  if (ago <= 0) return 'Today';
  if (ago === 1) return 'Yesterday';
  const weekday = weekdayBefore(now, ago);
  if (!weekday) return `${ago} days ago`;
  return ago < 7 ? weekday : `${weekday} · ${ago} days ago`;
}

/** Gives a function to call with each shown message in turn: it answers the divider before it, or null. */
export function dayDividers(now?: Now | null): (message: Dated) => string | null {
  let first = true;
  let lastDay: number | null = null;
  let lastTime: number | null = null;

  function dayTurned(day: number | null, time: number | null): boolean {
    if (first) return day !== null;
    if (day !== null && lastDay !== null) return day !== lastDay;
    return time !== null && lastTime !== null && time < lastTime;
  }

  return (message) => {
    const day = isNumber(message?.day) ? message.day : null;
    const time = minutesOf(message?.time);
    const turned = dayTurned(day, time);
    first = false;
    lastDay = day ?? lastDay;
    lastTime = time ?? lastTime;
    if (!turned) return null;
    return day === null ? 'New day' : dayLabel(day, now);
  };
}

function stampDay(day: Dated['day'], now?: Now | null): string {
  if (!isNumber(day) || !isNumber(now?.day)) return '';
  const ago = now.day - day;
  const weekday = weekdayBefore(now, ago);
  if (!weekday || ago < 0) return '';
  if (ago === 1) return `${weekday}, yesterday `;
  return ago < 7 ? `${weekday} ` : `${weekday}, ${ago} days ago `;
}

/** "[Wednesday 05:33] ", which tells the model when a text of its history was sent. */
export function stampOf(message: Dated | null | undefined, now?: Now | null): string {
  const minutes = minutesOf(message?.time);
  if (minutes === null) return '';
  return `[${stampDay(message?.day, now)}${pad2(Math.floor(minutes / 60))}:${pad2(minutes % 60)}] `;
}

/** The part of the day it is now, when the newest texts were written hours ago in another one. */
export function movedOn(recent: readonly (Dated | null | undefined)[], now?: Now | null): DayPart | '' {
  if (!isNumber(now?.day) || !isNumber(now.hour)) return '';
  const part = partOf(now.hour);
  const nowMinute = now.day * DAY_MINUTES + now.hour * 60 + (now.minute ?? 0);
  const leftBehind = (recent ?? []).slice(-MOVED_ON_TEXTS).some((text) => {
    const sent = sentAt(text);
    if (sent === null || nowMinute - sent < MOVED_ON_MINUTES) return false;
    return partOf(Math.floor((sent % DAY_MINUTES) / 60)) !== part;
  });
  return leftBehind ? part : '';
}

/** "Friendship +2 · Romance -1". */
export function bondLine(moves?: readonly ({ kind?: string; d?: number } | null)[] | null): string {
  const parts = (moves ?? []).flatMap((move) => {
    if (!move?.kind || !move.d) return [];
    return `${move.kind} ${move.d > 0 ? '+' : ''}${Math.round(move.d)}`;
  });
  return parts.join(' · ');
}
