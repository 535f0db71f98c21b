import { vi } from 'vitest';
import type { Door } from '../../../src/core/door/types';
import type { Services } from '../../../src/core/services';
import { literalPlugins } from '../literal/plugins';
import { type FarGame, farGame } from './far-game';
import { connectNetwork } from './network';
import { openPage } from './page';
import { freshRealm } from './realm';
import { pass } from './time';

/** By then the link is up and the first snapshot applied. */
const FIRST_HELLO_MS = 100;

interface CompanionOptions {
  /** What the page's `localStorage` holds, besides the link's secret. */
  stored?: Record<string, string>;
  /** Services for the page, each under the start of its address. */
  services?: Parameters<typeof connectNetwork>[0];
  /** The native plugins, by name. None unless said. */
  plugins?: Record<string, object>;
  /** Sets the game's end up before the app starts. */
  before?(game: FarGame): void;
  /** The game of an earlier start, to carry on with. */
  game?: FarGame;
  runMs?: number;
}

export interface RunningCompanion {
  game: FarGame;
  door: Door;
  globals: Services;
  /** Kills the app and starts it again. The game and `localStorage` stay. */
  restart(options?: CompanionOptions): Promise<RunningCompanion>;
}

/** The phone app, paired and on a fake clock. The test plays the game's end of the link. */
export async function startCompanion(options: CompanionOptions = {}): Promise<RunningCompanion> {
  const { game = farGame(), stored, services = {}, plugins, runMs = FIRST_HELLO_MS } = options;
  options.before?.(game);
  freshRealm();
  openPage('src/phone.html', { hc_link_secret: 'known', hc_link_id: 'L1', ...stored });
  connectNetwork(services);
  if (plugins) vi.stubGlobal('NativeBridge', { plugins: literalPlugins(plugins) });
  game.plugIn();
  await import('../../../src/entries/phone');
  await pass(runMs);

  const globals = globalThis as typeof globalThis & Services;
  return {
    game,
    globals,
    door: globals.HalcyraHost,
    restart: (next) =>
      startCompanion({ game, services, plugins, ...next, stored: { ...localStorage, ...next?.stored } }),
  };
}
