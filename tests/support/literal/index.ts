import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { BrowserContext } from 'playwright-core';
import { build } from 'vite';
import { PROJECT_ROOT } from '../../../sandbox/server/config';
import { buildMode, modeConstants } from '../../../tools/build-mode';
import { buildOnce } from '../builds';
import { literalWebView } from './web-view';

const NAME = 'literal';

/** `frame.ts` with all that it imports, in one script. */
async function frameScript(): Promise<string> {
  const mode = buildMode();
  const folder = await buildOnce(NAME, mode, (outDir) =>
    build({
      configFile: false,
      root: PROJECT_ROOT,
      logLevel: 'error',
      plugins: [modeConstants(mode)],
      build: {
        outDir,
        minify: false,
        lib: { entry: 'tests/support/literal/frame.ts', formats: ['iife'], name: NAME, fileName: NAME },
      },
    }),
  );
  return readFile(join(folder, `${NAME}.iife.js`), 'utf8');
}

/** From now on, all that stands around the product in these pages does only what is promised of it. */
export async function literalSurroundings(context: BrowserContext): Promise<void> {
  await context.addInitScript(await frameScript());
  await literalWebView(context);
}
