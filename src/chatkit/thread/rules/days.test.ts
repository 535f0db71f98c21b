/*
 * Checks how texts are placed in the game's days: labels, stamps, dividers, the part of the day
 * and the line of bond changes. The current game time is passed in as a plain object, so the
 * results do not depend on the real clock.
 */
import { expect, it } from 'vitest';
import { bondLine, dayDividers, dayLabel, movedOn, stampOf } from './days';

const wednesday = { day: 20, weekday: 'Wednesday' };

// An unknown weekday such as 'mittwoch' leaves the label a count of days, while the stamp drops
// the day and keeps the time.
it.each([
  [21, wednesday, 'Today', '[05:33] '],
  [20, wednesday, 'Today', '[Wednesday 05:33] '],
  [19, wednesday, 'Yesterday', '[Tuesday, yesterday 05:33] '],
  [14, wednesday, 'Thursday', '[Thursday 05:33] '],
  [13, wednesday, 'Wednesday · 7 days ago', '[Wednesday, 7 days ago 05:33] '],
  [11, wednesday, 'Monday · 9 days ago', '[Monday, 9 days ago 05:33] '],
  [17, { day: 20, weekday: 'mittwoch' }, '3 days ago', '[05:33] '],
  [12, { day: null }, 'Day 12', '[05:33] '],
])('names day %i seen from %j', (day, now, label, stamp) => {
  expect(dayLabel(day, now)).toBe(label);
  expect(stampOf({ day, time: '5:33' }, now)).toBe(stamp);
});

it.each([
  [
    [{ time: '20:00' }, { time: '21:30' }, { time: '08:15' }],
    [null, null, 'New day'],
  ],
  [
    [{ day: 19, time: '20:00' }, { day: 19, time: '08:00' }, { day: 20 }],
    ['Yesterday', null, 'Today'],
  ],
  [
    [{ time: '20:00' }, { day: 20, time: '08:00' }],
    [null, 'Today'],
  ],
])('divides %j', (messages, labels) => {
  // One divider function serves the whole list, since it remembers the last day and time from call
  // to call.
  expect(messages.map(dayDividers(wednesday))).toEqual(labels);
});

it('notes another part of the day only after three hours', () => {
  const now = { day: 20, hour: 7, minute: 39 };
  // From 04:50 to 07:39 is 169 minutes, under the limit of 180, although night has turned to
  // morning.
  expect(movedOn([{ day: 20, time: '04:50' }], now)).toBe('');
  expect(movedOn([{ day: 19, time: '23:50' }], now)).toBe('morning');
  expect(movedOn([{ day: 19, time: '08:00' }], now)).toBe('');
});

it('writes only the bonds that moved', () => {
  const moves = [
    { kind: 'Family', d: 0 },
    { kind: 'Friendship', d: 2 },
    { kind: 'Romance', d: -1 },
  ];
  expect(bondLine(moves)).toBe('Friendship +2 · Romance -1');
});
