/*
 * Checks the wording and key-sync rules as tables of input and expected result, with no state
 * shared between rows. The usage table runs two functions in turn: cleanUsage shapes the raw body,
 * then usageRows words it against the same moment.
 */
import { expect, it } from 'vitest';
import { cleanUsage } from '../../screens/account/rules/usage';
import { nextStep } from './key/rules';
import { serviceSub, usageRows } from './page/rules';

it.each([
  [{ inUse: true, place: { waiting: true, position: 3 } }, '2 people are ahead of you'],
  [{ inUse: true, needsKey: true, qb: true }, 'In use · paste a key in the game'],
  [{ inUse: false, needsKey: true }, 'Ready-made AI. Needs Patreon (a free follow works)'],
])('says of the service %j: %s', (standing, words) => {
  // The default comes before the spread, so a row that names qb itself wins over it.
  expect(serviceSub({ qb: false, ...standing })).toBe(words);
});

// Force turns "keep" into "fetch" for a matching tag.
it.each([
  ['an empty vault', { held: false, tag: 'a' }, { keySet: true, keyTag: 'a' }, false, 'fetch'],
  ['the same key', { held: true, tag: 'a' }, { keySet: true, keyTag: 'a' }, false, 'keep'],
  ['the same key, forced', { held: true, tag: 'a' }, { keySet: true, keyTag: 'a' }, true, 'fetch'],
  ['another key', { held: true, tag: 'a' }, { keySet: true, keyTag: 'b' }, false, 'fetch'],
  ['no word from the game', { held: true, tag: 'a' }, {}, false, 'keep'],
  ['no key in the game', { held: true, tag: 'a' }, { keySet: false }, true, 'clear'],
  ['a game that is starting', { held: true, tag: 'a' }, { keySet: false, pending: true }, false, 'keep'],
  ["a key that is not the game's", { held: true, tag: '' }, { keySet: false }, false, 'keep'],
])('the sync meets %s', (_, copy, game, force, step) => {
  expect(nextStep(copy, game, force)).toBe(step);
});

// With a day count present, the day's 12 of 50 is shown and not the 1 of 5.
it.each([
  [{ messages: { used: 3, next_free_in_s: 10_800 } }, ['No limit | 3 used. Resets at 4:05 PM']],
  [
    {
      messages: { used: 1, limit: 5, rolling: true, period: '5h', day: { used: 12, limit: 50 } },
      voice: { used_minutes: 44.9, limit_minutes: 45.4, resets_in_s: 864_000 },
    },
    ['12 of 50 | ', '44 of 45 | Resets on Oct. 22nd, 2026'],
  ],
  [{ messages: { used: 0, limit: 5 }, voice: { included: false } }, ['0 of 5 | ', 'Not included | ']],
])('words the usage %j', (body, rows) => {
  // Months count from zero, so this is October 12th, 1:05 PM local time: 10,800 seconds later is
  // 4:05 PM, and 864,000 seconds are ten days.
  const now = new Date(2026, 9, 12, 13, 5).getTime();
  expect(usageRows(cleanUsage(body, now), now).map(([, { value, sub }]) => `${value} | ${sub}`)).toEqual(
    rows,
  );
});
