import { setTimeout as sleep } from 'node:timers/promises';
import type { RunningGame } from '../tests/support/game';
import { addTexts, manyTexts, openChatOf } from '../tests/support/long-chat';
import type { Bench } from './figure';
import { scriptMs } from './profile';
import { inShippedGame } from './shipped';

const TEXTS = 300;
/** Past the reads that only a start makes, and an opened chat's hold on its end. */
const SETTLE_MS = 8000;
/** Real time: on a fake clock the code would stay hot, and look cheaper than it is. */
const WATCH_MS = 30_000;

/** The game announces nothing, so an app that lives on its phone must at least keep looking at its windows. */
const LOOK = 'ui.list_windows';

const perSecond = (total: number): number => total / (WATCH_MS / 1000);
const perMinute = (total: number): number => perSecond(total) * 60;

const SCENES: Record<string, (game: RunningGame) => Promise<void>> = {
  'Panel closed': (game) => addTexts(game, manyTexts(TEXTS)),
  'Open on the hub': (game) => addTexts(game, manyTexts(TEXTS)).then(game.openApp),
  [`Open in a chat of ${TEXTS} texts`]: (game) => openChatOf(game, manyTexts(TEXTS)),
};

function watch([scene, setUp]: [string, (typeof SCENES)[string]]) {
  return inShippedGame({ state: {} }, async (game) => {
    await setUp(game);
    await game.sandbox.holdClock(false);
    await sleep(SETTLE_MS);
    const spent = await scriptMs(game.page, () => sleep(WATCH_MS));
    const commands = await game.sandbox.commands();
    const until = commands.at(-1)?.at ?? 0;
    return { scene, spent, sent: commands.filter(({ at }) => at > until - WATCH_MS) };
  });
}

export default {
  title: "Left alone for 30 real seconds in the running game: the app's own scripts, by CPU profile",
  async measure() {
    // A browser each, side by side: they sleep nearly all the time.
    const watched = await Promise.all(Object.entries(SCENES).map(watch));
    return [
      ...watched.map(({ scene, spent }) => ({
        what: `${scene}: script time`,
        value: perSecond(spent.app),
        unit: 'ms/s',
        floor: { what: 'the game answering it', value: perSecond(spent.asked) },
      })),
      ...watched.map(({ scene, sent }) => ({
        what: `${scene}: game commands`,
        value: perMinute(sent.length),
        unit: '/min',
        floor: {
          what: 'its looks at the windows',
          value: perMinute(sent.filter(({ command }) => command === LOOK).length),
        },
      })),
    ];
  },
} satisfies Bench;
