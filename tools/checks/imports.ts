import { posix } from 'node:path';
import { filesOf, lineAt, nameOf, type Place, type Sources } from './sources';

interface Import extends Place {
  target: string;
}

/** The imports from one file or folder to a sibling, by the names of the two. */
type Links = Map<string, Map<string, Import[]>>;

const RELATIVE_IMPORT = /\b(?:from|import)\s*\(?\s*['"](\.[^'"?]*)/g;

function importsOf(sources: Sources): Import[] {
  return filesOf(sources, '.ts').flatMap(([file, text]) =>
    [...text.matchAll(RELATIVE_IMPORT)].map(({ 1: written = '', index }) => {
      const path = posix.join(posix.dirname(file), written);
      const target = [`${path}.ts`, posix.join(path, 'index.ts')].find((name) => name in sources) ?? path;
      return { file, line: lineAt(text, index), target };
    }),
  );
}

const topOf = (path: string): string => path.split('/')[0] ?? '';

const listed = (heading: string, imports: Import[]): string =>
  [heading, ...imports.map((one) => `  ${nameOf(one)} imports ${posix.join('src', one.target)}`)].join('\n');

function grouped(imports: Import[], keyOf: (one: Import) => string): Map<string, Import[]> {
  const groups = new Map<string, Import[]>();
  for (const one of imports) groups.set(keyOf(one), [...(groups.get(keyOf(one)) ?? []), one]);
  return groups;
}

function againstTheTable(sources: Sources, imports: Import[], layers: string[][]): string[] {
  const rowOf = (path: string) => layers.findIndex((row) => row.includes(topOf(path)));
  const strays = filesOf(sources, '.ts').flatMap(([file]) => (rowOf(file) < 0 ? [topOf(file)] : []));

  const ruleBroken = ({ file, target }: Import): string => {
    if (topOf(target) === '..') return 'The product imports nothing from outside src/:';
    const allowed = topOf(file) === topOf(target) || rowOf(target) < 0 || rowOf(file) < rowOf(target);
    return allowed ? '' : `${topOf(file)} may not import ${topOf(target)}:`;
  };
  return [
    ...[...new Set(strays)].map((name) => `src/${name} has no row in tools/layers.ts.`),
    ...[...grouped(imports, ruleBroken)].filter(([rule]) => rule).map(([rule, all]) => listed(rule, all)),
  ];
}

/** Each import counts between the two siblings at which the paths part. The table rules the top level. */
function siblingLinks(imports: Import[]): Links {
  const links: Links = new Map();
  for (const one of imports) {
    const ends = [one.file.split('/'), one.target.split('/')] as const;
    const depth = ends[0].findIndex((name, at) => name !== ends[1][at]);
    if (depth < 1) continue;
    const [from = '', to = ''] = ends.map((names) => names.slice(0, depth + 1).join('/'));
    const onward = links.get(from) ?? new Map<string, Import[]>();
    links.set(from, onward.set(to, [...(onward.get(to) ?? []), one]));
  }
  return links;
}

/** The shortest way from `start` back to it, with `start` at both ends. */
function circleThrough(start: string, links: Links): string[] | undefined {
  const ways = new Map([[start, [start]]]);
  for (const [at, way] of ways) {
    for (const next of links.get(at)?.keys() ?? []) {
      if (next === start) return [...way, start];
      if (!ways.has(next)) ways.set(next, [...way, next]);
    }
  }
  return undefined;
}

function shortestCircle(links: Links): string[] | undefined {
  const found = [...links.keys()].map((start) => circleThrough(start, links));
  return found.filter((circle) => circle !== undefined).sort((a, b) => a.length - b.length)[0];
}

/**
 * Cuts each circle at the step with the fewest imports, so the report is a short list of what to move. A circle
 * of files needs no rule of its own: it is a circle of siblings in the folder that holds them all.
 */
function circles(links: Links): string[] {
  const circle = shortestCircle(links);
  if (!circle) return [];
  const steps = circle.slice(1).map((to, at) => {
    const from = circle[at] ?? '';
    return { from, to, imports: links.get(from)?.get(to) ?? [] };
  });
  const thinnest = steps.reduce((best, step) => (step.imports.length < best.imports.length ? step : best));
  links.get(thinnest.from)?.delete(thinnest.to);
  return [listed(`A circle, ${circle.join(' > ')}, is thinnest here:`, thinnest.imports), ...circles(links)];
}

/** One message for each rule of `layers` that is broken and for each circle, with the imports at fault. */
export function wrongImports(sources: Sources, layers: string[][]): string[] {
  const imports = importsOf(sources);
  return [...againstTheTable(sources, imports, layers), ...circles(siblingLinks(imports))];
}
