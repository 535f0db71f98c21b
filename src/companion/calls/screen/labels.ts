/*
 * Words for a call's length and for the day and time it took place; a day or time that cannot be
 * worked out becomes an empty string, so that the label can leave it out.
 */
import { clockText } from '../../../chatkit/thread/rules/clock';
import { pad2, WEEKDAYS } from '../../../core/basics/text';
import type { GameClock } from '../../../core/session';
import type { CallRecord } from '../../link/protocol/calls';

/**
 * 125 seconds split into 2 and 5; NaN and negative lengths count as 0.
 */
export function duration(seconds = 0): string {
  const whole = Math.max(0, Math.round(seconds) || 0);
  return `${pad2(Math.floor(whole / 60))}:${pad2(whole % 60)}`;
}

/**
 * With today at index 1, dayNum 10 and day 8 the sum is -1, and adding 7 after the remainder gives
 * index 6.
 */
function weekday(day: unknown, { dayNum, day_of_week = '' }: Partial<GameClock>): string {
  const today = WEEKDAYS.indexOf(day_of_week);
  if (today < 0 || typeof day !== 'number' || typeof dayNum !== 'number') return '';
  return WEEKDAYS[(((today - dayNum + day) % 7) + 7) % 7] ?? '';
}

const timeOfDay = (time = ''): string => (/^\d{1,2}:\d\d$/.test(time) ? clockText(time) : '');

/** "Tuesday · 4:45 PM" */
export const dayLabel = ({ day, time }: CallRecord, clock: Partial<GameClock> = {}): string =>
  [weekday(day, clock), timeOfDay(time)].filter(Boolean).join(' · ') || 'Call';
