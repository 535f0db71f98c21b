import { readFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import type { Plugin } from 'vite';

const INCLUDE = /<!--\s*include:\s*(\S+)\s*-->/g;

/** Puts the file that each `<!-- include: path -->` names in its place, relative to the file that names it. */
export function assemble(file: string, html = readFileSync(file, 'utf8')): string {
  return html.replace(INCLUDE, (_, path: string) => assemble(resolve(dirname(file), path)));
}

/** Assembles each host's page from the screens' own files. */
export function pages(): Plugin {
  return {
    name: 'nimbla-pages',
    transformIndexHtml: { order: 'pre', handler: (html, { filename }) => assemble(filename, html) },
  };
}
