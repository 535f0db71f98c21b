import type { Services } from '../src/core/services';
import { POLL } from '../tests/support/page-levers';
import { type Bench, median, medians } from './figure';
import { inShippedGame } from './shipped';

const MESSAGE = 'Hey, I recieved your text and I dont think tommorow works, sooo lets meet on Friday. '
  .repeat(8)
  .slice(0, 600);
/** Twelve letters that many words share and none is near, so the whole list is gone through. */
const HARD_WORDS = ['tnemesiaroln', 'eeiinnssttra', 'interationes', 'noitacinumoc', 'qqqqqqqqqqqq'];
const ROUNDS = 9;
/** One check is shorter than a tick of the page's clock. */
const CHECKS_AT_ONCE = 100;

/** Runs in the app's frame. The work takes turns with its floor. */
function takeTurns([message, hardWords, roundCount, checks]: readonly [string, string[], number, number]) {
  const { HalcyraSpell, HalcyraSpellWords } = globalThis as unknown as Services;
  function time(work: () => unknown, times = 1): number {
    const start = performance.now();
    for (let done = 0; done < times; done++) work();
    return (performance.now() - start) / times;
  }

  const first = time(() => HalcyraSpell.check(message));
  const listed = HalcyraSpellWords.split(' ');
  const known = new Set(listed);
  const rounds = Array.from({ length: roundCount }, () => ({
    checked: time(() => HalcyraSpell.check(message), checks),
    lookedUp: time(() => message.split(' ').filter((word) => known.has(word)), checks),
    offered: hardWords.map((word) => time(() => HalcyraSpell.suggest(word))),
    searched: time(() => listed.filter((word) => word.includes('q'))),
  }));
  return { first, rounds };
}

export default {
  title: 'Spell check, in the shipped app',
  measure: () =>
    inShippedGame({}, async ({ app }) => {
      await app.waitForFunction('globalThis.HalcyraSpellWords', null, POLL);
      const { first, rounds } = await app.evaluate(takeTurns, [
        MESSAGE,
        HARD_WORDS,
        ROUNDS,
        CHECKS_AT_ONCE,
      ] as const);
      const usual = medians(rounds);
      const worst = Math.max(
        ...HARD_WORDS.map((_, i) => median(rounds.map(({ offered }) => offered[i] ?? 0))),
      );
      const later = { what: 'the same check, later', value: usual('checked') };
      const lookUp = { what: 'looking each word up', value: usual('lookedUp') };
      const search = { what: 'one search of the list', value: usual('searched') };
      return [
        { what: 'The first check after the start', value: first, unit: 'ms', floor: later },
        { what: 'Checking a message of 600 characters', value: later.value, unit: 'ms', floor: lookUp },
        { what: 'Suggestions for the worst 12-letter word', value: worst, unit: 'ms', floor: search },
      ];
    }),
} satisfies Bench;
