import { cpSync, writeFileSync } from 'node:fs';
import { basename, relative, resolve } from 'node:path';
import { build, normalizePath, type Plugin } from 'vite';
import { type BuildMode, buildMode, modeConstants } from './build-mode';
import { icons } from './icons/plugin';
import { joinedLines } from './joined-lines';
import { onlyUsedModules } from './only-used';
import { assemblePage } from './pages';

/** A script or a style sheet that the page loads. */
const LOADED = /(?<=(?:src|href)=")\.\/[^"]+\.(?:ts|css)(?=")/g;

/** With its ending, or the bundler would number one of `game.ts` and `game.css`. */
const builtName = (path: string): string => basename(path).replace(/\.ts$/, '.js');

/** The hub's weights. A page asks for a font only once it has text in it, which is after its scripts have run. */
const FIRST_FONTS = ['Regular', 'Bold', 'ExtraBold'].map(
  (weight) => `<link rel="preload" as="font" crossorigin href="./fonts/Pretendard-${weight}.subset.woff2" />`,
);

const LICENCES = {
  'pretendard.txt': 'node_modules/pretendard/dist/LICENSE.txt',
  'phosphor-icons.txt': 'node_modules/@phosphor-icons/core/LICENSE',
  'vite.txt': 'tools/licences/vite.txt',
  'word-list.md': 'src/screens/spell/words/README.md',
  'SCOWL-LICENSE.txt': 'src/screens/spell/words/SCOWL-LICENSE.txt',
};

export interface HostOptions extends Partial<BuildMode> {
  /** The folder with the hosts' pages: `src` unless said. */
  from?: string;
}

/** Adds to `files` each script and style sheet of which something is left in the build. */
const recordSources = (files: Set<string>): Plugin => ({
  name: 'nimbla-record-sources',
  config: () => ({
    css: {
      postcss: {
        plugins: [
          {
            postcssPlugin: 'nimbla-record-sources',
            OnceExit(sheet) {
              sheet.walkDecls(({ source }) => {
                if (source?.input.file) files.add(source.input.file);
              });
            },
          },
        ],
      },
    },
  }),
  renderChunk(_, { modules }) {
    for (const [file, { renderedLength }] of Object.entries(modules)) if (renderedLength > 0) files.add(file);
  },
});

/**
 * Each script of the page stays a file of its own: the game loads the brain between them. Answers with the source
 * files that went in, markup and styles included, as paths such as `core/clock.ts`.
 */
export async function buildHost(
  host: 'game' | 'phone',
  outDir: string,
  { from = 'src', ...chosen }: HostOptions = {},
): Promise<string[]> {
  const root = resolve(from);
  const mode = buildMode(chosen);
  const page = assemblePage(resolve(root, `${host}.html`), mode);
  const loaded = page.html.match(LOADED) ?? [];
  const sources = new Set(page.files);
  await build({
    configFile: false,
    root,
    base: './',
    logLevel: 'warn',
    plugins: [modeConstants(mode), onlyUsedModules(root), icons(), joinedLines(), recordSources(sources)],
    build: {
      target: 'es2020',
      outDir,
      // The word list is large on purpose.
      chunkSizeWarningLimit: 1000,
      emptyOutDir: true,
      rolldownOptions: {
        input: Object.fromEntries(loaded.map((path) => [builtName(path), resolve(root, path)])),
        output: {
          entryFileNames: '[name]',
          chunkFileNames: ({ name, isDynamicEntry }) => (isDynamicEntry ? `${name}.js` : 'shared.js'),
          assetFileNames: ({ names }) =>
            names[0]?.endsWith('.css') ? '[name][extname]' : 'fonts/[name][extname]',
        },
      },
    },
  });
  const html = page.html
    .replace(LOADED, (path) => `./${builtName(path)}`)
    .replace('</head>', `${FIRST_FONTS.join('')}</head>`);
  writeFileSync(resolve(outDir, 'index.html'), html);
  for (const [name, text] of Object.entries(LICENCES)) {
    cpSync(resolve(text), resolve(outDir, 'licences', name));
  }
  // Its package has no licence file, and only some builds carry it.
  if ([...sources].some((file) => file.includes('qrcode-generator')))
    cpSync(resolve('tools/licences/qrcode-generator.txt'), resolve(outDir, 'licences/qrcode-generator.txt'));
  return [...sources].map((file) => normalizePath(relative(root, file))).sort();
}
