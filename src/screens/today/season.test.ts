/*
 * Checks how the season's anchor is found and carried over several looks at the clock, and how a
 * date is counted from it.
 */
import { expect, it } from 'vitest';
import { anchorAfter, dateOf, type Look, type SeasonAnchor } from './season';

const look = (day: number, weekday: string, season: string, seasonLen = 7, save = 'A'): Look => ({
  day,
  weekday,
  season,
  seasonLen,
  save,
});

// Day 1017 is 17 days after 1000, which fits a Wednesday (17 % 7 = 3), and one full season of 14
// moves the anchor to 1014. Day 1234 leaves 3 where a Thursday needs 4, so the anchor is guessed
// as 1234 - 4 = 1230.
it.each<[string, Look[], Partial<SeasonAnchor>]>([
  [
    'counts from the first day of a save',
    [look(1017, 'Wednesday', 'Summer', 14)],
    { anchor: 1014, guess: false },
  ],
  [
    'guesses the last Sunday when the weekday does not fit',
    [look(1234, 'Thursday', 'Fall', 14)],
    { anchor: 1230, guess: true },
  ],
  [
    'knows it once it has seen the season turn',
    [look(1234, 'Thursday', 'Fall', 14), look(1235, 'Friday', 'Winter', 14)],
    { anchor: 1235, guess: false },
  ],
  [
    'only rolls on after a gap',
    [look(1234, 'Thursday', 'Fall', 14), look(1250, 'Saturday', 'Winter', 14)],
    { anchor: 1244, guess: true },
  ],
  [
    'takes the season of another save for no turn',
    [
      look(1002, 'Tuesday', 'Spring'),
      look(1002, 'Tuesday', 'Spring', 7, 'B'),
      look(1003, 'Wednesday', 'Winter', 7, 'B'),
    ],
    { anchor: 1000, season: 'Winter' },
  ],
  [
    'starts over in an earlier save',
    [look(1234, 'Thursday', 'Fall'), look(1003, 'Wednesday', '')],
    { anchor: 1000, season: '' },
  ],
])('the anchor %s', (_, looks, anchor) => {
  // The fold starts from null, so the first look sets the anchor and later ones build on it.
  expect(looks.reduce<SeasonAnchor | null>(anchorAfter, null)).toMatchObject(anchor);
});

// Day 999 lies one day before the anchor: the turn count is -1, which makes it day 7 of Winter. A
// season that is not in the list keeps its name through a turn.
it.each([
  ['Spring', 999, { n: 7, season: 'Winter' }],
  ['Spring', 1007, { n: 1, season: 'Summer' }],
  ['autumn', 1002, { n: 3, season: 'Autumn' }],
  ['Monsoon', 1008, { n: 2, season: 'Monsoon' }],
])('in %s, begun on day 1000, day %d is %j', (season, day, date) => {
  expect(dateOf(day, anchorAfter(null, look(1000, 'Sunday', season)))).toEqual(date);
});
