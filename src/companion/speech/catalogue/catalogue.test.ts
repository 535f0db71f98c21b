/*
 * Checks the preset catalogue, the shown list and the Automatic choice against fixed counts, which
 * all follow from the table of families in the presets. A voice added there shifts several numbers
 * here at once. Kokoro's separate list is checked by its length and a few names.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { kokoroVoice, VOICES } from './kokoro';
import { shippedCatalog } from './presets';
import { autoChoices, autoQwen, catalog, inNumberOrder, qvoice } from './shown';

// A new catalogue for each test, because `catalog()` corrects and renames the voices in place.
beforeEach(() => void vi.stubGlobal('HalcyraVoiceCatalog', shippedCatalog()));

it('shows 133 of 180 voices, numbered women first, with their genders corrected', () => {
  const { voices, hidden, gender_fix } = shippedCatalog();
  const corrected = voices.filter(({ id, gender }) => (gender_fix[id] ?? gender) !== gender);
  const ids = new Set(voices.map(({ id }) => id));
  // The 9 are the misfiled places 0, 15, 30 and so on up to 120, among 133 shown.
  expect([ids.size, hidden.length, Object.keys(gender_fix).length, corrected.length]).toEqual([
    180, 53, 134, 9,
  ]);

  const numbered = [...catalog()].sort(inNumberOrder);
  expect(numbered.map(({ gender }) => gender).join('')).toBe('f'.repeat(55) + 'm'.repeat(73) + 'n'.repeat(5));
  expect([numbered[0]?.name, numbered.at(-1)?.name]).toEqual(['Voice 1', 'Voice 133']);
  expect(qvoice(hidden[0])).toBeUndefined();
});

it.each([
  ['f', false, 32],
  ['m', false, 53],
  ['n', false, 2],
  [undefined, false, 87],
  ['f', true, 9],
  ['m', true, 4],
  ['n', true, 1],
])('chooses for gender %s, teen %s, among %i voices', (gender, teen, count) => {
  const choices = autoChoices({ gender, teen });
  expect(choices).toHaveLength(count);
  // For the first row 96354 % 32 is 2, so the third choice is expected.
  expect(autoQwen({ seed: 'abc', gender, teen })).toBe(choices[96354 % count]?.id);
});

it('has no voice without a catalogue', () => {
  vi.stubGlobal('HalcyraVoiceCatalog', undefined);
  // A remainder by zero is NaN, which finds no choice and leaves the empty id.
  expect(autoQwen({ seed: '1' })).toBe('');
});

it('names the 72 Kokoro voices by their ids', () => {
  const names = ['af_heart', 'af_v0', 'af_v0bella', 'am_miles_inno'].map((id) => kokoroVoice(id)?.name);
  expect([VOICES.length, ...names]).toEqual([72, 'Heart', 'V0 (v0)', 'Bella (v0)', 'Miles (extra)']);
});
