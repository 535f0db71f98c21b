import { vi } from 'vitest';
import type { Params } from '../../src/core/host-env';

type Commands = Record<string, (params: Params) => unknown>;

/**
 * A game host that answers from a table, for tests in plain Node. It resets the modules, so import the
 * code under test after calling it. A command that the table lacks is refused.
 */
export function scriptedGame(commands: Commands) {
  vi.resetModules();
  const sent: { command: string; params: Params }[] = [];
  const game = {
    commands,
    load: 1,
    sent: (name: string) => sent.filter(({ command }) => command === name).map(({ params }) => params),
  };
  vi.stubGlobal('engine', {});
  vi.stubGlobal('wf', {
    MOD_ID: 'mod',
    state: {},
    save() {},
    loadSeq: () => game.load,
    async cli(command: string, params: Params) {
      sent.push({ command, params });
      const answer = commands[command];
      if (!answer) throw new Error(`unknown command ${command}`);
      return answer(params);
    },
  });
  return game;
}

/** An answer that the game takes `ms` over. */
export const slowly = <T>(ms: number, answer: T): Promise<T> =>
  new Promise((resolve) => setTimeout(resolve, ms, answer));
