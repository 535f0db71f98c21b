import { readdirSync, readFileSync } from 'node:fs';
import { extname, join } from 'node:path';
import { gzipSync } from 'node:zlib';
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
  const bytes = names
    .filter((name) => endings.includes(name === WORD_LIST ? name : extname(name)))
    .reduce((sum, name) => sum + gzipSync(readFileSync(join(folder, name)), { level: 9 }).length, 0);
  return { what, value: bytes / 1000, unit: 'kB' };
}

export default {
  title: 'Shipped files, each compressed with gzip',
  measure: () => Promise.all(ROWS.map(weigh)),
} satisfies Bench;
