/*
 * Checks wrongImports on projects written as tables of path to text, so nothing is read from disk.
 */
import { expect, it } from 'vitest';
import { wrongImports } from './imports';

/**
 * A folder may import from rows below its own. `game` and `companion` share a row, so neither may
 * import the other.
 */
const LAYERS = [['entries'], ['game', 'companion'], ['core']];

const uses = (...paths: string[]) => paths.map((path) => `import { x } from '${path}';`).join('\n');

// `some-package` has no leading dot and is passed over, while `../core` resolves to
// `core/index.ts`.
it('lets imports point down, and a folder compose its sub-folders over a file that they share', () => {
  const sources = {
    'entries/game.ts': uses('../game/install', '../core', 'some-package'),
    'game/install.ts': uses('./ask/ask', './tell/tell'),
    'game/ask/ask.ts': uses('../tell/tell', '../common'),
    'game/tell/tell.ts': uses('../common'),
    'game/common.ts': uses('../core'),
    'core/index.ts': '',
  };
  expect(wrongImports(sources, LAYERS)).toEqual([]);
});

it.each([
  "import type { X } from '../game/a';",
  "import { x } from\n  '../game/a';",
  "import '../game/a';",
  "export * from '../game/a';",
  "const later = () => import('../game/a');",
  "type X = import('../game/a').X;",
])('refuses an upward %j', (line) => {
  expect(wrongImports({ 'core/b.ts': `// Why.\n${line}`, 'game/a.ts': '' }, LAYERS)).toEqual([
    'core may not import game:\n  src/core/b.ts:2 imports src/game/a.ts',
  ]);
});

// In the circle of two folders, `a` imports `b` twice and `b` imports `a` once, so the single
// import is reported. In the longer circle each step has one import, and the tie goes to the first
// step. `core/deep` appears there as a folder because that is where its path parts from
// `core/a.ts`.
it.each<[string, Record<string, string>, string]>([
  [
    'one host importing the other',
    { 'game/a.ts': uses('../companion'), 'companion/index.ts': '' },
    'game may not import companion:\n  src/game/a.ts:1 imports src/companion/index.ts',
  ],
  [
    'an import of the sandbox',
    { 'entries/a.ts': uses('../../sandbox/game') },
    'The product imports nothing from outside src/:\n  src/entries/a.ts:1 imports sandbox/game',
  ],
  [
    'a folder that the table does not know',
    { 'misc/a.ts': '', 'misc/b.ts': '' },
    'src/misc has no row in tools/layers.ts.',
  ],
  [
    'two folders that import each other, though no file is in a circle',
    {
      'game/x/a/one.ts': uses('../b/one', '../b/two'),
      'game/x/a/two.ts': '',
      'game/x/b/one.ts': '',
      'game/x/b/two.ts': uses('../a/two'),
    },
    'A circle, game/x/a > game/x/b > game/x/a, is thinnest here:\n  src/game/x/b/two.ts:1 imports src/game/x/a/two.ts',
  ],
  [
    'a longer circle of files',
    { 'core/a.ts': uses('./b'), 'core/b.ts': uses('./deep/c'), 'core/deep/c.ts': uses('../a') },
    'A circle, core/a.ts > core/b.ts > core/deep > core/a.ts, is thinnest here:\n  src/core/a.ts:1 imports src/core/b.ts',
  ],
])('refuses %s', (_, sources, message) => {
  expect(wrongImports(sources, LAYERS)).toEqual([message]);
});
