import { filesOf, lineAt, nameOf, type Sources } from './sources';

const COMPUTED = /\b(?:calc|clamp|min|max)\(/g;

/**
 * One message for each length that a style sheet has the browser compute, since the game's view drops it. Only the
 * companion's own styles may, which run in a full browser.
 */
export const computedLengths = (sources: Sources): string[] =>
  filesOf(sources, '.css')
    .filter(([file]) => !file.startsWith('companion/'))
    .flatMap(([file, text]) =>
      [...text.matchAll(COMPUTED)].map(
        ({ 0: computed, index }) =>
          `${nameOf({ file, line: lineAt(text, index) })} has ${computed}): write plain pixels instead.`,
      ),
    );
