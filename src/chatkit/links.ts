/** Web links, with or without their https, and mail addresses. */
const LINK = /https?:\/\/\S*|\bwww\.\S+|(?<!\S)[^\s@]+@[^\s@]+\.[a-z]{2,}/gi;

export interface Match {
  /** The matched text, and where it starts and ends. */
  found: string;
  at: number;
  end: number;
}

export const hasLink = (text: string): boolean => text.search(LINK) >= 0;

/** Every match of a global pattern. */
export const matchesOf = (text: string, pattern: RegExp): Match[] =>
  [...text.matchAll(pattern)].map(({ 0: found, index: at }) => ({ found, at, end: at + found.length }));

/** The matches of a global pattern that share no character with a link. */
export function matchesOutsideLinks(text: string, pattern: RegExp): Match[] {
  const links = matchesOf(text, LINK);
  return matchesOf(text, pattern).filter(({ at, end }) => !links.some((l) => at < l.end && end > l.at));
}

/** Like a global `replace`, but a link stays as it is: a changed link is a broken one. */
export function replaceOutsideLinks(
  text: string,
  pattern: RegExp,
  replacement: string | ((found: string, at: number) => string),
): string {
  let result = '';
  let done = 0;
  for (const { found, at, end } of matchesOutsideLinks(text, pattern)) {
    result += text.slice(done, at) + (typeof replacement === 'string' ? replacement : replacement(found, at));
    done = end;
  }
  return result + text.slice(done);
}
