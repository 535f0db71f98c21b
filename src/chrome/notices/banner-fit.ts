const BANNER_CHARS = 105;

/** One paragraph that a banner's three lines can hold, ending on a whole word where it has one. */
export function fitText(text: string | null | undefined): string {
  const line = (text ?? '').replace(/\s+/g, ' ').trim();
  if (line.length <= BANNER_CHARS) return line;
  const brokenWordOrHalfEmoji = / \S*$|[\uD800-\uDBFF]$/;
  return `${line.slice(0, BANNER_CHARS - 1).replace(brokenWordOrHalfEmoji, '')}…`;
}
