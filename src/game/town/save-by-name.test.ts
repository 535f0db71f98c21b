/*
 * Checks which friend's number is saved for a spoken name, across case, spacing, accents and name
 * order.
 */
import { expect, it, vi } from 'vitest';
import { gameAlone } from '../../../tests/support/node';

const FRIENDS = [
  ['Maria Clara', 'Souza'],
  ['Maria', 'Lima'],
  ['İrem', 'Şahin'],
  ['민준', '김'],
  ['Ana', 'Costa'],
  ['Ana', 'Rocha'],
];

// "Maria Eduarda" fits nobody and "Ana" fits two people, so neither saves a number.
it.each([
  ['Maria Clara', 'Souza'],
  ['maria', 'Lima'],
  ['maria  clara souza', 'Souza'],
  ['Maria Eduarda', undefined],
  ['Irem', 'Şahin'],
  ['김민준', '김'],
  ['Ana', undefined],
  ['Ana Rocha', 'Rocha'],
])('saves "%s" for the right person or for nobody', async (name, lastName) => {
  // The index serves as the id, so a saved id leads back to its row in `FRIENDS`.
  const relationships = FRIENDS.map(([first_name, last_name], target_id) => ({
    target_id,
    first_name,
    last_name,
  }));
  gameAlone({ 'relationships.list': () => ({ relationships }) });
  const saveContact = vi.fn();
  vi.stubGlobal('HalcyraMemory', { saveContact });
  await (await import('./save-by-name')).saveByName('1', name);
  const saved = saveContact.mock.calls.map(([, id]) => FRIENDS[id]?.[1]);
  expect(saved).toEqual(lastName ? [lastName] : []);
});
