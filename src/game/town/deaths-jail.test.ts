/*
 * Checks that a refused jail status is not kept: the first question gives false, and the second
 * asks the game again and gives true.
 */
import { expect, it } from 'vitest';
import { CAST, gameAlone, settled } from '../../../tests/support/node';

it('asks again about a Zoi after the game has refused to say whether they are in jail', async () => {
  const { sandbox } = gameAlone();
  const { isJailed } = await import('./deaths-jail');
  sandbox.jail(CAST.ten);
  sandbox.refuse('crime.get_status', 'answer');
  const answers = [await settled(isJailed(String(CAST.ten))), await settled(isJailed(String(CAST.ten)))];
  expect(answers).toEqual([false, true]);
});
