import { type ESTree, parseSync, Visitor } from 'vite';
import { filesOf, lineAt, nameOf, type Sources } from './sources';

function comparedIn(file: string, text: string): number[] {
  const places: number[] = [];
  const isPlain = (node: ESTree.Node) =>
    node.type === 'BinaryExpression' && /^Date\.now\(\)\s*-/.test(text.slice(node.start, node.end));
  new Visitor({
    BinaryExpression({ operator, left, right, start }) {
      if (['<', '>', '<=', '>='].includes(operator) && [left, right].some(isPlain)) places.push(start);
    },
  }).visit(parseSync(file, text).program);
  return places;
}

/**
 * One message for each place that compares the plain time since a mark with a limit. Once the computer's clock is
 * set back that time is negative, and whatever waits for it stands still. Measuring and motion may subtract.
 */
export const plainWaits = (sources: Sources): string[] =>
  filesOf(sources, '.ts').flatMap(([file, text]) =>
    comparedIn(file, text).map(
      (offset) =>
        `${nameOf({ file, line: lineAt(text, offset) })} waits by Date.now(): ask msSince() instead.`,
    ),
  );
