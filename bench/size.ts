import { readdirSync, readFileSync } from 'node:fs';
import { extname, join } from 'node:path';
import { brotliCompressSync, gzipSync } from 'node:zlib';
import type { Bench, Figure } from './figure';
import { type HostName, shippedFiles } from './shipped';

const WORD_LIST = 'words.js';

/** A row counts the files with these endings, or of these names. */
const ROWS: [what: string, host: HostName, endings: string[]][] = [
  ['Game: scripts, page and styles', 'game', ['.js', '.html', '.css']],
  ['Phone: scripts, page and styles', 'phone', ['.js', '.html', '.css']],
  ['Either host: the word list, loaded later', 'game', [WORD_LIST]],
  ['Either host: icons', 'game', ['.svg']],
  ['Either host: fonts', 'game', ['.woff2']],
];

async function weigh([what, host, endings]: (typeof ROWS)[number]): Promise<Figure> {
  const folder = await shippedFiles(host);
  const names = readdirSync(folder, { recursive: true, encoding: 'utf8' });
  const files = names
    .filter((name) => endings.includes(name === WORD_LIST ? name : extname(name)))
    .map((name) => readFileSync(join(folder, name)));
  const value = files.reduce((sum, file) => sum + gzipSync(file, { level: 9 }).length, 0) / 1000;
  const floor = {
    what: 'as one file, with Brotli',
    value: brotliCompressSync(Buffer.concat(files)).length / 1000,
  };
  return { what, value, unit: 'kB', floor };
}

export default {
  title: 'Shipped files, each compressed with gzip',
  measure: () => Promise.all(ROWS.map(weigh)),
} satisfies Bench;
