/** The files that the hosts ship, and a sandbox around them that shares no script with them. */
import { cpSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { build, type Plugin } from 'vite';
import { HANDSET_PAGE } from '../../sandbox/handset/address';
import { PROJECT_ROOT, sandboxConfig } from '../../sandbox/server/config';
import { MOD_SCRIPTS, withModScripts } from '../../sandbox/server/mod-scripts';
import { buildHost } from '../../tools/build-host';
import { type BuildMode, buildMode } from '../../tools/build-mode';
import { buildOnce } from './builds';

export const HOSTS = ['game', 'phone'] as const;
export type HostName = (typeof HOSTS)[number];

/** What `npm run build` writes for that host, and the source files that went in. */
export async function shippedHost(host: HostName, chosen?: Partial<BuildMode>) {
  const mode = buildMode(chosen);
  const built = await buildOnce(host, mode, async (into) => {
    const sources = await buildHost(host, join(into, 'files'), mode);
    writeFileSync(join(into, 'sources.json'), JSON.stringify(sources));
  });
  const sources: string[] = JSON.parse(readFileSync(join(built, 'sources.json'), 'utf8'));
  return { folder: join(built, 'files'), sources };
}

/** Each host has a folder to itself, so that neither finds a file which only the other ships. */
const openShippedPages: Plugin = {
  name: 'open-shipped-pages',
  transform: (code) => code.replace(/\/src\/(game|phone)\.html/, '/dist/$1/index.html'),
};

async function buildAround(outDir: string, mode: BuildMode): Promise<void> {
  const config = sandboxConfig(mode);
  const input = Object.fromEntries(
    ['/index.html', HANDSET_PAGE, ...MOD_SCRIPTS].map((path) => [
      path.slice(1).replace(/\.\w+$/, ''),
      join(PROJECT_ROOT, path),
    ]),
  );
  await build({
    ...config,
    logLevel: 'error',
    plugins: [config.plugins, openShippedPages],
    build: { outDir, rolldownOptions: { input, output: { entryFileNames: '[name].js' } } },
  });
  for (const host of HOSTS) {
    const folder = join(outDir, 'dist', host);
    cpSync((await shippedHost(host, mode)).folder, folder, { recursive: true });
    // The one change to a shipped file: the scripts that the game, or the phone, puts into the page.
    const page = join(folder, 'index.html');
    writeFileSync(page, withModScripts(readFileSync(page, 'utf8')).replaceAll('.ts"', '.js"'));
  }
}

/** A `folder` for `startGame()`, in which the game and the handset run the shipped files. */
export function shippedSandbox(chosen?: Partial<BuildMode>): Promise<string> {
  const mode = buildMode(chosen);
  return buildOnce('around-shipped', mode, (outDir) => buildAround(outDir, mode));
}
