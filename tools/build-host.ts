import { cpSync, writeFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { build } from 'vite';
import { icons } from './icons/plugin';
import { assemble } from './pages';

const SCRIPT = /\.\/entries\/([\w-]+)\.ts/g;

const LICENCES = {
  'pretendard.txt': 'pretendard/dist/LICENSE.txt',
  'phosphor-icons.txt': '@phosphor-icons/core/LICENSE',
};

/** Each script of the page stays a file of its own: the game loads the brain between them. */
export async function buildHost(host: 'game' | 'phone', outDir: string): Promise<void> {
  const page = assemble(resolve('src', `${host}.html`));
  const scripts = [...page.matchAll(SCRIPT)].map(([path]) => resolve('src', path));
  await build({
    configFile: false,
    root: resolve('src'),
    base: './',
    logLevel: 'warn',
    plugins: [icons()],
    build: {
      target: 'es2020',
      outDir,
      emptyOutDir: true,
      rolldownOptions: {
        input: [...scripts, resolve('src', `${host}.css`)],
        output: {
          entryFileNames: '[name].js',
          chunkFileNames: 'shared.js',
          assetFileNames: ({ names }) =>
            names[0]?.endsWith('.css') ? '[name][extname]' : 'fonts/[name][extname]',
        },
      },
    },
  });
  writeFileSync(resolve(outDir, 'index.html'), page.replace(SCRIPT, './$1.js'));
  for (const [name, text] of Object.entries(LICENCES)) {
    cpSync(resolve('node_modules', text), resolve(outDir, 'licences', name));
  }
}
