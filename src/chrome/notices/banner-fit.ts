import { cutAt } from '../../core/basics/text';

const BANNER_CHARS = 105;

/** One paragraph that a banner's three lines can hold, ending on a whole word where it has one. */
export function fitText(text: string | null | undefined): string {
  const line = (text ?? '').replace(/\s+/g, ' ').trim();
  if (line.length <= BANNER_CHARS) return line;
  const brokenWord = / \S*$/;
  return `${cutAt(line, BANNER_CHARS - 1).replace(brokenWord, '')}…`;
}
