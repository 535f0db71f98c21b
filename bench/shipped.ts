/** The files that the hosts ship, built once for a run, and the simulated game around them. */
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';
import { PROJECT_ROOT, sandboxConfig } from '../sandbox/server/config';
import { MOD_SCRIPTS, withModScripts } from '../sandbox/server/mod-scripts';
import { type GameOptions, type RunningGame, startGame } from '../tests/support/game';
import { buildHost } from '../tools/build-host';

export const HOSTS = ['game', 'phone'] as const;
export type HostName = (typeof HOSTS)[number];

const builds = new Map<string, Promise<string>>();

function folderOf(name: string, fill: (folder: string) => Promise<unknown>): Promise<string> {
  const built = builds.get(name) ?? fillNewFolder(fill);
  builds.set(name, built);
  return built;
}

async function fillNewFolder(fill: (folder: string) => Promise<unknown>): Promise<string> {
  const folder = mkdtempSync(join(tmpdir(), 'nimbla-bench-'));
  process.once('exit', () => rmSync(folder, { recursive: true }));
  await fill(folder);
  return folder;
}

export const shippedFiles = (host: HostName): Promise<string> =>
  folderOf(host, (folder) => buildHost(host, folder));

/** The sandbox shares no script with the app here, so a profile tells them apart by address. */
async function buildGameAround(outDir: string): Promise<void> {
  const scripts = MOD_SCRIPTS.map((path) => [path.slice(1, -'.ts'.length), join(PROJECT_ROOT, path)]);
  const input = { page: join(PROJECT_ROOT, 'index.html'), ...Object.fromEntries(scripts) };
  await build({
    ...sandboxConfig(),
    logLevel: 'error',
    build: { outDir, rolldownOptions: { input, output: { entryFileNames: '[name].js' } } },
  });
  const app = join(outDir, 'src');
  cpSync(await shippedFiles('game'), app, { recursive: true });
  const page = withModScripts(readFileSync(join(app, 'index.html'), 'utf8'));
  writeFileSync(join(app, 'game.html'), page.replaceAll('.ts"', '.js"'));
}

export const isAppScript = (url: string): boolean => /\/src\/[\w-]+\.js$/.test(url);

/** Plays the simulated game with the shipped app in it. A figure taken while a page threw would be a lie. */
export async function inShippedGame<T>(
  options: GameOptions,
  play: (game: RunningGame) => Promise<T>,
): Promise<T> {
  const game = await startGame({ ...options, folder: await folderOf('sandbox', buildGameAround) });
  try {
    const result = await play(game);
    if (game.errors.length > 0) throw new Error(game.errors.join('\n'));
    return result;
  } finally {
    await game.close();
  }
}
