import { existsSync, readFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import type { Plugin } from 'vite';
import { type BuildMode, buildMode, holds } from './build-mode';

const INCLUDE = /<!--\s*include\b(.*?)-->/gs;
const PATH_AND_CONDITION = /^:\s*(\S+)(?:\s+if\s+(\S+))?\s*$/;

export interface Page {
  html: string;
  /** The files that it is made of. */
  files: string[];
}

/**
 * Puts the file that each `<!-- include: path -->` names in its place, relative to the file that names it and at
 * any depth. `<!-- include: path if developer -->` does so only in that kind of build.
 */
export function assemblePage(file: string, mode: BuildMode, html = readFileSync(file, 'utf8')): Page {
  const files = [file];
  const fill = (from: string, text: string): string =>
    text.replace(INCLUDE, (comment, words: string) => {
      const [, path, condition] = words.match(PATH_AND_CONDITION) ?? [];
      if (!path) throw new Error(`${from} has an include that cannot be read: ${comment}`);
      const part = resolve(dirname(from), path);
      if (!existsSync(part)) throw new Error(`${from} includes ${path}, which does not exist.`);
      if (condition && !holds(condition, mode)) return '';
      if (files.includes(part)) throw new Error(`${from} includes ${path}, which the page already has.`);
      files.push(part);
      return fill(part, readFileSync(part, 'utf8'));
    });
  return { html: fill(file, html), files };
}

export const assemble = (file: string): string => assemblePage(file, buildMode()).html;

/** Assembles each host's page from the screens' own files. */
export const pages = (mode: BuildMode): Plugin => ({
  name: 'nimbla-pages',
  transformIndexHtml: {
    order: 'pre',
    handler: (html, { filename }) => assemblePage(filename, mode, html).html,
  },
});
