/*
 * Checks namedIn on letter case, spacing, accents, Korean endings, shared first names and the cap
 * on results.
 */
import { expect, it } from 'vitest';
import { namedIn } from './named';

const people = (...names: string[]) =>
  names.map((full) => ({ id: full, full, first: full.split(' ')[0] ?? '' }));

/**
 * Two people share Sam, so that name alone finds nobody. J is shorter than the two letters
 * required, which rules out J Park even by full name.
 */
const TOWN = people('Sam Rivera', 'Sam Whitlock', 'Zoë Hale', 'J Park', 'Ann Bell', '민준 김', 'Işıl Kaya');

it.each([
  ['lunch with sam', []],
  ['lunch with SAM  whitlock!', ['Sam Whitlock']],
  ["Ann's sister, Zoë", ['Zoë Hale', 'Ann Bell']],
  ['“Zoë” is Ann’s sister', ['Zoë Hale', 'Ann Bell']],
  ['민준이랑 친함', ['민준 김']],
  ['ışıl ve Zoe', ['Zoë Hale', 'Işıl Kaya']],
  ['Joanna and J Park', []],
])('finds who is named in "%s"', (text, ids) => {
  expect(namedIn(text, TOWN)).toEqual(ids);
});

it('stops at six, in the order of the list', () => {
  const names = ['Al', 'Bo', 'Cy', 'Di', 'Ed', 'Fay', 'Gus'];
  expect(namedIn([...names].reverse().join(), people(...names))).toEqual(names.slice(0, 6));
});
