import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

const QUERY = '?joined';

export const joinLines = (file: string): string => readFileSync(file, 'utf8').trim().split(/\r?\n/).join(' ');

/** Importing `list.txt?joined` gives the file's lines as one text, with a space between them. */
export const joinedLines = (): Plugin => ({
  name: 'nimbla-joined-lines',
  enforce: 'pre',
  load(id) {
    if (!id.endsWith(QUERY)) return null;
    const text = joinLines(id.slice(0, -QUERY.length));
    return { code: `export default ${JSON.stringify(text)};`, map: { mappings: '' }, moduleType: 'js' };
  },
});
