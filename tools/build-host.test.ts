/*
 * Runs the real buildHost on small sites in temporary folders and reads back what it wrote.
 * `built` lays out SITE with a few files replaced and passes no mode, so the environment variables
 * that a test stubs decide what is kept. A screen's markup, style and script all carry the same
 * marker, so one search per output file shows which screens got through.
 */
import { mkdirSync, mkdtempSync, readFileSync, realpathSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import { normalizePath } from 'vite';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { buildHost } from './build-host';

/** A screen whose script makes a call as it loads, which a bundler would keep. */
const screen = (name: string) => ({
  [`${name}/screen.html`]: `<p>${name}-only</p>`,
  [`${name}/screen.css`]: `.${name}-only { top: 0 }`,
  [`${name}/screen.ts`]: `const line = document.createTextNode('${name}-only');
    export const install = () => document.body.append(line);`,
});

const SITE = {
  'game.html': `<link href="./game.css" /><!-- include: parts/all.html --><script src="./game.ts"></script>`,
  'parts/all.html': `<!-- include: ../dev/screen.html if developer --><!-- include: ../qb/screen.html if qb -->`,
  'game.css': '@import "./parts/all.css";',
  'parts/all.css':
    '@import "../dev/screen.css" (--developer); @import "../qb/screen.css" (--qb); p { top: 0 }',
  'flag.ts': "export const flag = document.body.toggleAttribute('flag');",
  'game.ts': `import './flag';
    import { QB, SHIPPING } from '${normalizePath(resolve('src/core/build'))}';
    import { install as installDev } from './dev/screen';
    import { install as installQb } from './qb/screen';
    if (!SHIPPING) installDev();
    if (QB) installQb();`,
  ...screen('dev'),
  ...screen('qb'),
};

async function built(changes: Record<string, string> = {}) {
  // A temporary folder can sit behind a symbolic link. The bundler reports real paths, and
  // buildHost makes them relative to this root, so without realpathSync they could come out as
  // `../..` paths.
  const from = realpathSync(mkdtempSync(join(tmpdir(), 'nimbla-site-')));
  // Registered before the build, so the folder goes even when the build rejects.
  onTestFinished(() => rmSync(from, { recursive: true }));
  for (const [file, text] of Object.entries({ ...SITE, ...changes })) {
    mkdirSync(dirname(join(from, file)), { recursive: true });
    writeFileSync(join(from, file), text);
  }
  const sources = await buildHost('game', join(from, 'out'), { from });
  return { sources, read: (file: string) => readFileSync(join(from, 'out', file), 'utf8') };
}

// Keeps one case's mode from reaching the tests below, some of which rely on the default mode.
afterEach(() => vi.unstubAllEnvs());

// In the last row both conditions hold: `false` makes a developer copy, which keeps `dev`, and the
// edition keeps `qb`.
it.each([
  ['', '', []],
  ['false', '', ['dev']],
  ['true', 'qb', ['qb']],
  ['false', 'qb', ['dev', 'qb']],
])('with NIMBLA_SHIPPING=%s and NIMBLA_EDITION=%s ships the screens %j', async (shipping, edition, names) => {
  vi.stubEnv('NIMBLA_SHIPPING', shipping).stubEnv('NIMBLA_EDITION', edition);
  const { sources, read } = await built();

  // The lookahead leaves `-only` out of the match, so `dev-only` yields `dev`. A file without
  // markers gives null, hence the empty list.
  for (const file of ['index.html', 'game.css', 'game.js'])
    expect(read(file).match(/\w+(?=-only)/g) ?? [], file).toEqual(names);
  expect(read('game.css')).not.toContain('@media');
  // A screen that is left out must vanish from the sources too, with all three of its files.
  // Sorted, because buildHost sorts its answer.
  expect(sources.filter((file) => /^\w+\/screen\./.test(file))).toEqual(
    names.flatMap((name) => Object.keys(screen(name))).sort(),
  );
  // Imported for its effect alone, with no name taken from it, so it has to stay in every mode.
  expect(sources).toContain('flag.ts');
});

// The second row has a condition that fails in the default full edition, and the missing file must
// be reported all the same. In the fourth, the part includes the page that includes it.
it.each([
  ['parts/all.html', '<!-- include: gone.html -->', /all\.html includes gone\.html, which does not exist/],
  ['parts/all.html', '<!-- include: gone.html if qb -->', /gone\.html, which does not exist/],
  ['parts/all.html', '<!-- include ../qb/screen.html -->', /cannot be read/],
  ['parts/all.html', '<!-- include: ../game.html -->', /already has/],
  ['parts/all.html', '<!-- include: ../qb/screen.html if dev -->', /"dev" is no kind of build/],
  ['parts/all.css', '@import "../qb/screen.css" (--dev);', /"dev" is no kind of build/],
  ['parts/all.css', '@import "./gone.css";', /gone\.css/],
])('refuses to build when %s says %s', async (file, text, message) => {
  await expect(built({ [file]: text })).rejects.toThrow(message);
});

it('refuses a mode that it does not know', async () => {
  // Values are compared exactly, so `no` is not taken for `false`.
  vi.stubEnv('NIMBLA_SHIPPING', 'no');
  await expect(built()).rejects.toThrow('NIMBLA_SHIPPING is "no". It can be true or false.');
});
