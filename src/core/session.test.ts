/*
 * Follows one full name through the fallback to its first word, a learned longer first name, and
 * the fallback again after forgetting.
 */
import { expect, it } from 'vitest';
import { firstNameIn, forgetNames, learnName } from './session';

it('knows where a first name ends once the game has told it', () => {
  expect(firstNameIn('Maria Clara Souza')).toBe('Maria');
  learnName('7', { first_name: 'Maria Clara', last_name: 'Souza' });
  // "Maria" is a single word, so firstNames gets no entry for this person.
  learnName('8', { first_name: 'Maria', last_name: 'Clara Lima' });
  expect(['Maria Clara Souza', 'Maria Clara Lima'].map(firstNameIn)).toEqual(['Maria Clara', 'Maria']);
  forgetNames();
  expect(firstNameIn('Maria Clara Souza')).toBe('Maria');
});
