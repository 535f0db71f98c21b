/*
 * Counts the messages for one style text at a time: `calc(` and `min(` count, `var(` and
 * `translate(` do not.
 */
import { expect, it } from 'vitest';
import { computedLengths } from './computed-lengths';

it.each([
  ['screens/a.css', 'top: calc(var(--foot) + 12px); width: min(50%, 80px)', 2],
  ['screens/a.css', 'max-width: 50%; transform: translate(-50%)', 0],
  ['companion/a.css', 'top: calc(var(--foot) + 12px)', 0],
])('in %s, %j has %i', (file, style, found) =>
  expect(computedLengths({ [file]: style })).toHaveLength(found),
);
