import { fileURLToPath } from 'node:url';
import type { InlineConfig } from 'vite';
import { type BuildMode, buildMode, modeConstants } from '../../tools/build-mode';
import { icons } from '../../tools/icons/plugin';
import { joinedLines } from '../../tools/joined-lines';
import { onlyUsedModules } from '../../tools/only-used';
import { pages } from '../../tools/pages';
import { relayServer } from '../relay/server';
import { modScripts } from './mod-scripts';
import { services } from './services';

export const PROJECT_ROOT = fileURLToPath(new URL('../..', import.meta.url));
export const LOOPBACK = '127.0.0.1';

const PAGES = ['index.html', 'src/game.html', 'sandbox/handset/handset.html', 'src/phone.html'];

/** The sandbox for Vite: served from source by `npm start`, built once and previewed by the tests. */
export const sandboxConfig = (mode: BuildMode = buildMode()): InlineConfig => ({
  configFile: false,
  root: PROJECT_ROOT,
  appType: 'mpa',
  logLevel: 'warn',
  clearScreen: false,
  plugins: [
    modeConstants(mode),
    onlyUsedModules(`${PROJECT_ROOT}src`),
    pages(mode),
    modScripts(),
    icons('src/icons'),
    joinedLines(),
    services(),
    relayServer(),
  ],
  optimizeDeps: { entries: PAGES },
  build: {
    minify: false,
    rolldownOptions: {
      input: PAGES.map((page) => PROJECT_ROOT + page),
      // The app reads the host's globals as it loads, so shared chunks must not run ahead of the host's script.
      output: { strictExecutionOrder: true },
    },
  },
});
