/** The files that the hosts ship, and the simulated game around them. */
import { type GameOptions, type RunningGame, startGame } from '../tests/support/game';
import { type HostName, shippedHost, shippedSandbox } from '../tests/support/shipped';

export { HOSTS, type HostName } from '../tests/support/shipped';

export const shippedFiles = async (host: HostName): Promise<string> => (await shippedHost(host)).folder;

/** The sandbox shares no script with the app here, so a profile tells them apart by address. */
export const isAppScript = (url: string): boolean => /\/dist\/\w+\/[\w-]+\.js$/.test(url);

/** Plays the simulated game with the shipped app in it. A figure taken while a page threw would be a lie. */
export async function inShippedGame<T>(
  options: GameOptions,
  play: (game: RunningGame) => Promise<T>,
): Promise<T> {
  const game = await startGame({ ...options, folder: await shippedSandbox() });
  try {
    const result = await play(game);
    if (game.errors.length > 0) throw new Error(game.errors.join('\n'));
    return result;
  } finally {
    await game.close();
  }
}
