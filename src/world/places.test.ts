/*
 * Runs the phone in a test host, loads a second save and checks that the place name then comes
 * from that save, not from names read earlier.
 */
import { expect, it } from 'vitest';
import { pass, settled, startHost } from '../../tests/support/node';

it("does not call a place by another save's name for it", async () => {
  const { globals, sandbox } = await startHost();
  const whereAmI = () => settled(Promise.resolve(globals.HalcyraPhone.whereAmI?.()));
  sandbox.setClock(3);
  expect(await whereAmI()).toBe('Park House');
  sandbox.loadSave('holt');
  sandbox.setClock(3);
  await pass(5000);
  expect(await whereAmI()).toBe('Holt House');
});
