import { readdirSync, readFileSync } from 'node:fs';
import { join, sep } from 'node:path';

/** The text of each file, by its path from the folder that was read, with forward slashes. */
export type Sources = Record<string, string>;

export interface Place {
  file: string;
  line: number;
}

/** The product's scripts, markup and styles, without its tests. */
export function readSources(folder: string): Sources {
  const names = readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => /\.(ts|html|css)$/.test(name) && !name.endsWith('.test.ts'))
    .sort();
  return Object.fromEntries(
    names.map((name) => [name.replaceAll(sep, '/'), readFileSync(join(folder, name), 'utf8')]),
  );
}

export const filesOf = (sources: Sources, extension: string): [file: string, text: string][] =>
  Object.entries(sources).filter(([file]) => file.endsWith(extension));

export const lineAt = (text: string, offset: number): number => text.slice(0, offset).split('\n').length;

/** In the form that an editor's terminal turns into a link. */
export const nameOf = ({ file, line }: Place): string => `src/${file}:${line}`;
