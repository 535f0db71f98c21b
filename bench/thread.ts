/*
 * Times how the app draws a long chat, against the cost of merely cloning its finished rows.
 * `measure` fills the game, opens the app and builds two chats for each round; `takeTurns` then
 * runs in the page, swaps them into the live conversation and times each step. The medians over
 * the rounds become the figures, which share one floor.
 */
import type { Message } from '../src/core/records/conversation';
import { type App, addTexts, manyTexts, OTHER } from '../tests/support/long-chat';
import { type Bench, medians } from './figure';
import { inShippedGame } from './shipped';

const TEXTS = 300;
const ROUNDS = 21;

/**
 * Runs in the app's frame. Every figure holds the layout that its work causes, and the work takes turns with
 * its floor, so that a busy machine slows both alike.
 */
async function takeTurns([other, chats]: readonly [string, [Message[], Message[]][]]) {
  const { HalcyraHost, HalcyraPhone } = globalThis as App;
  const conv = HalcyraHost.threads.get(other);
  const box = document.getElementById('msgs');
  if (!conv || !box) throw new Error('there is no chat');

  async function time(work: () => void): Promise<number> {
    // Waits for a frame and then for a task after it, so that painting left over from the step
    // before is not counted.
    await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)));
    const start = performance.now();
    work();
    // Reading `scrollHeight` forces the layout before the clock is read again. Zero means that
    // nothing was laid out.
    if (!box?.scrollHeight) throw new Error('the chat is not on screen');
    return performance.now() - start;
  }

  const rounds = [];
  for (const [first, second] of chats) {
    conv.msgs = first;
    HalcyraPhone.open('list');
    const listed = document.querySelector<HTMLElement>('#thread-list .row');
    const opened = await time(() => listed?.click());

    // `splice` shortens `second` itself: 300 of its 301 texts are drawn first, and the later
    // `push` adds the last one to the very array that `conv.msgs` holds.
    const newest = second.splice(-1);
    conv.msgs = second;
    const whole = await time(HalcyraPhone.redraw);
    second.push(...newest);
    const oneMore = await time(HalcyraPhone.redraw);
    const unchanged = await time(HalcyraPhone.redraw);

    const finished = [...box.children];
    const cloned = await time(() => box.replaceChildren(...finished.map((row) => row.cloneNode(true))));
    // Puts the app's own rows back, outside the figures, so that the next round does not start
    // from copies.
    await time(() => box.replaceChildren(...finished));
    rounds.push({ opened, whole, oneMore, unchanged, cloned });
  }
  return rounds;
}

export default {
  title: `A chat of ${TEXTS} texts in the game: script, style and layout`,
  measure: () =>
    inShippedGame({ state: {} }, async (game) => {
      await addTexts(game, manyTexts(TEXTS));
      await game.openApp();
      // No two chats share an id, so nothing of one drawing serves the next.
      const chats = Array.from({ length: ROUNDS }, (_, round): [Message[], Message[]] => [
        manyTexts(TEXTS, `a${round}-`),
        manyTexts(TEXTS + 1, `b${round}-`),
      ]);
      const rounds = await game.app.evaluate(takeTurns, [OTHER, chats] as const);
      const usual = medians(rounds);
      const floor = { what: 'cloning and inserting it', value: usual('cloned') };
      return [
        { what: 'Opened by a tap in the list', value: usual('opened'), unit: 'ms', floor },
        { what: 'Redrawn with every text new', value: usual('whole'), unit: 'ms', floor },
        { what: 'One more text arrives', value: usual('oneMore'), unit: 'ms', floor },
        { what: 'Redrawn with nothing changed', value: usual('unchanged'), unit: 'ms', floor },
      ];
    }),
} satisfies Bench;
