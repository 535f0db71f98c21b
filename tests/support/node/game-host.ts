import { vi } from 'vitest';
import { AI_PATH } from '../../../sandbox/ai/remote';
import { createScript } from '../../../sandbox/ai/script';
import { aiService } from '../../../sandbox/ai/service';
import { runGame } from '../../../sandbox/game/run';
import type { GamePage } from '../../../sandbox/globals';
import { MAKER_HOSTS, type MakerHost } from '../../../sandbox/maker/hosts';
import type { MakerLevers } from '../../../sandbox/maker/levers';
import { createMaker } from '../../../sandbox/maker/service';
import { createRelay, type Relay } from '../../../sandbox/relay/relay';
import type { Services } from '../../../src/core/services';
import { type BrainParts, changeBrain } from './brain';
import { connectNetwork, ORIGIN } from './network';
import { openPage, tap } from './page';
import { pairPlayedPhone } from './played-phone';
import { freshRealm } from './realm';
import { type GameSetup, type SimulatedGame, simulateGame } from './simulated-game';
import { connectRelay } from './sockets';
import { pass, until } from './time';

/** By then the product knows who is played, the time and the contacts. */
const FIRST_READS_MS = 3000;

export interface HostOptions extends GameSetup {
  /** The brain and its bridge do only what is promised of them. */
  literal?: boolean;
  /** Laid over the sandbox's brain before the product loads. */
  brain?: BrainParts;
  /** More services for the page, each under the start of its address. */
  services?: Parameters<typeof connectNetwork>[0];
  /** What the page's `localStorage` holds. */
  stored?: Record<string, string>;
  /** Pulls levers once the game and the brain are there, before the product's entry runs. */
  before?: (game: SimulatedGame & Pick<RunningHost, 'ai' | 'maker'>) => void;
  /** The game keeps the save's data back until the test calls `deliverState()`. */
  dataLater?: boolean;
  /** How long the product has run when the start returns. */
  runMs?: number;
}

export interface RunningHost extends SimulatedGame {
  /** Every lever of sandbox/ai/script.ts. */
  ai: ReturnType<typeof createScript>['levers'];
  /** Every lever of sandbox/maker/levers.ts. */
  maker: MakerLevers;
  /** The page's named globals: the product's own and the brain's. */
  globals: Services;
  /** Phone out, a tap on the icon, and the panel stands. */
  openApp(): Promise<void>;
  relay: Relay;
  /** Links the game to a phone that the test plays. */
  pairPhone(): ReturnType<typeof pairPlayedPhone>;
  /** Kills the page and starts again. Saves, settings and `localStorage` stay. */
  restart(options?: HostOptions): Promise<RunningHost>;
}

async function openApp({ sandbox }: SimulatedGame): Promise<void> {
  sandbox.phoneOut();
  await until(() => !sandbox.phone().sliding);
  await tap('#tile');
  await until(() => sandbox.view().panelStands && !sandbox.phone().onScreen);
}

/** The whole product as the game starts it, on the simulated game, the sandbox's brain and a fake clock. */
export async function startHost(options: HostOptions = {}): Promise<RunningHost> {
  freshRealm();
  openPage('src/game.html', options.stored);
  const script = createScript();
  const maker = createMaker(script);
  const makerHosts = Object.entries(MAKER_HOSTS).map(([host, at]) => [at, maker.serve(host as MakerHost)]);
  connectNetwork({
    ...Object.fromEntries(makerHosts),
    ...options.services,
    [ORIGIN + AI_PATH]: aiService(script),
  });
  const relay = createRelay();
  connectRelay(relay);
  const simulated = simulateGame(options);
  const { game, sandbox, send } = simulated;
  const gamePage: GamePage = { game, execute: send, addSection() {} };
  vi.stubGlobal('parent', { gamePage, sandbox });
  runGame(game);

  // In the order of the page's own scripts.
  await import('../../../src/entries/log');
  if (options.literal) (await import('../literal/brain')).literalBrain();
  await import('../../../sandbox/brain');
  changeBrain(options.brain ?? {});
  options.before?.({ ...simulated, ai: script.levers, maker: maker.levers });
  await import('../../../src/entries/game');
  await pass(0);
  if (!options.dataLater) simulated.deliverState();
  await pass(options.runMs ?? FIRST_READS_MS);

  return {
    ...simulated,
    ai: script.levers,
    maker: maker.levers,
    globals: globalThis as typeof globalThis & Services,
    openApp: () => openApp(simulated),
    relay,
    pairPhone: () => pairPlayedPhone(relay),
    restart: (next) => startHost({ disk: game.disk, stored: { ...localStorage }, ...next }),
  };
}
