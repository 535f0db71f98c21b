import type { Message } from '../src/core/conversation';
import { startGame } from '../tests/support/game';
import { type App, manyTexts, OTHER, openChatOf } from '../tests/support/long-chat';
import { type Bench, median } from './figure';

const TEXTS = 300;
const ROUNDS = 25;

/**
 * Runs in the app's frame. Every figure holds the layout that its work causes, and the work takes turns with
 * its floor, so that a busy machine slows both alike.
 */
async function measure([other, chats]: readonly [string, Message[][]]) {
  const { HalcyraHost, HalcyraPhone } = globalThis as App;
  const conv = HalcyraHost.threads.get(other);
  const box = document.getElementById('msgs');
  if (!conv || !box) throw new Error('no chat is open');

  async function time(work: () => void): Promise<number> {
    await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)));
    const start = performance.now();
    work();
    void box?.scrollHeight;
    return performance.now() - start;
  }

  const rounds = [];
  for (const msgs of chats) {
    const newest = msgs.splice(-1);
    conv.msgs = msgs;
    const whole = await time(HalcyraPhone.redraw);
    msgs.push(...newest);
    const oneMore = await time(HalcyraPhone.redraw);

    const finished = [...box.children];
    const cloned = await time(() => box.replaceChildren(...finished.map((row) => row.cloneNode(true))));
    await time(() => box.replaceChildren(...finished));
    rounds.push({ whole, oneMore, cloned });
  }
  return rounds;
}

const bench: Bench = async () => {
  const game = await startGame({ state: {} });
  try {
    await openChatOf(game, manyTexts(TEXTS + 1));
    // No two chats share an id, so nothing of one drawing serves the next.
    const chats = Array.from({ length: ROUNDS }, (_, round) => manyTexts(TEXTS + 1, `r${round}-`));
    const rounds = await game.app.evaluate(measure, [OTHER, chats] as const);
    const usual = (figure: keyof (typeof rounds)[number]) => median(rounds.map((round) => round[figure]));
    const floor = { what: 'cloning and inserting the finished thread', value: usual('cloned') };
    return [
      { what: `Thread: ${TEXTS} texts drawn from nothing`, value: usual('whole'), unit: 'ms', floor },
      { what: 'Thread: one more text arrives', value: usual('oneMore'), unit: 'ms', floor },
    ];
  } finally {
    await game.close();
  }
};

export default bench;
