/*
 * Gathers the icons as SVG text once, when the plugin is created, and gives that one map to both
 * the dev server and the build. A glyph that the Phosphor package lacks therefore throws before
 * anything is served or written.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { Plugin } from 'vite';
import { drawnIcons } from './drawn';
import { ICONS, type Weight } from './table';

/**
 * An ES module has no `require` of its own; this one finds the package wherever it is installed.
 */
const require = createRequire(import.meta.url);

function draw(glyph: string, weight: Weight, colour: string): string {
  // Only the regular weight goes without a suffix: `heart`, but `heart-bold`.
  const file = weight === 'regular' ? glyph : `${glyph}-${weight}`;
  const svg = readFileSync(require.resolve(`@phosphor-icons/core/assets/${weight}/${file}.svg`), 'utf8');
  return svg.replaceAll('currentColor', colour);
}

/** File name to picture, the dark twins included. */
export function iconFiles(): Map<string, string> {
  // The drawings go in first, so a table entry of the same name would replace one.
  const files = new Map(drawnIcons());
  for (const [name, [glyph, weight, colour, dark]] of Object.entries(ICONS)) {
    files.set(`${name}.svg`, draw(glyph, weight, colour));
    if (dark) files.set(`${name}-dk.svg`, draw(glyph, weight, dark));
  }
  return files;
}

/** Serves the icons beside any page, and writes them into `folder` of a build. */
export function icons(folder = 'icons'): Plugin {
  const files = iconFiles();
  return {
    name: 'nimbla-icons',
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        // A request that does not match looks up a name that no icon has, and so passes on to the
        // next handler.
        const svg = files.get(request.url?.match(/\/icons\/([\w-]+\.svg)/)?.[1] ?? '');
        if (!svg) return next();
        response.setHeader('Content-Type', 'image/svg+xml');
        response.end(svg);
      });
    },
    generateBundle() {
      for (const [name, source] of files)
        this.emitFile({ type: 'asset', fileName: `${folder}/${name}`, source });
    },
  };
}
