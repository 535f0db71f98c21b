/*
 * Runs the shared door contract against the door of a started host, passing 60,000 ms to settle.
 */
import { doorContract } from '../../../tests/support/door-contract';
import { pass, startHost } from '../../../tests/support/node';

doorContract(async () => {
  await startHost();
  const { door } = await import('../../core/door');
  return { ask: async (question, ids) => await question(door, ids), settle: () => pass(60_000) };
});
