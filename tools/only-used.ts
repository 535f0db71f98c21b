import { dirname, resolve } from 'node:path';
import { normalizePath, type Plugin } from 'vite';
import { filesOf, readSources } from './checks/sources';

/** A bare import, or a script of a page. */
const LOADED_FOR_EFFECT = /(?:^import '|<script [^>]*src=")(\.[^'"]*)/gm;

/**
 * Drops a module of `folder` whole when none of its exports is used. Left alone, the bundler keeps every call at a
 * module's top level and all that it reaches, so developer tools would ship after all. A module that is there for
 * what it does on loading is imported bare, `import './log'`, and stays.
 */
export function onlyUsedModules(folder: string): Plugin {
  const droppable = new Set<string>();
  return {
    name: 'nimbla-only-used-modules',
    apply: 'build',
    buildStart() {
      const sources = readSources(folder);
      for (const [file] of filesOf(sources, '.ts')) droppable.add(normalizePath(resolve(folder, file)));
      for (const [file, text] of Object.entries(sources)) {
        for (const [, path = ''] of text.matchAll(LOADED_FOR_EFFECT)) {
          const target = normalizePath(resolve(folder, dirname(file), path));
          for (const ending of ['', '.ts', '/index.ts']) droppable.delete(target + ending);
        }
      }
    },
    transform: (_, id) => (droppable.has(id) ? { moduleSideEffects: false } : null),
  };
}
