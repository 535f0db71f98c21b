import type { Services } from '../src/core/services';
import { POLL } from '../tests/support/page-levers';
import { type Bench, median } from './figure';
import { inShippedGame } from './shipped';

const MESSAGE = 'Hey, I recieved your text and I dont think tommorow works, sooo lets meet on Friday. '
  .repeat(8)
  .slice(0, 600);
/** Twelve letters that many words share and none is near, so the whole list is gone through. */
const HARD_WORDS = ['tnemesiaroln', 'eeiinnssttra', 'interationes', 'noitacinumoc', 'qqqqqqqqqqqq'];
const ROUNDS = 9;

/** Runs in the app's frame. */
function timed([operation, text, rounds]: readonly ['check' | 'suggest', string, number]): number[] {
  return Array.from({ length: rounds }, () => {
    const start = performance.now();
    (globalThis as unknown as Services).HalcyraSpell[operation](text);
    return performance.now() - start;
  });
}

export default {
  title: 'Spell check, in the shipped app',
  measure: () =>
    inShippedGame({}, async ({ app }) => {
      await app.waitForFunction('globalThis.HalcyraSpellWords', null, POLL);
      const ms = async (operation: 'check' | 'suggest', text: string, rounds = ROUNDS) =>
        median(await app.evaluate(timed, [operation, text, rounds] as const));
      const first = await ms('check', MESSAGE, 1);
      const later = await ms('check', MESSAGE);
      const offers = [];
      for (const word of HARD_WORDS) offers.push(await ms('suggest', word));
      return [
        { what: 'The first check after the start', value: first, unit: 'ms' },
        { what: 'Checking a message of 600 characters', value: later, unit: 'ms' },
        { what: 'Suggestions for the worst 12-letter word', value: Math.max(...offers), unit: 'ms' },
      ];
    }),
} satisfies Bench;
