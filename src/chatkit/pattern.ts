type Piece = RegExp | string | readonly (RegExp | string)[];

function sourceOf(piece: Piece): string {
  if (typeof piece === 'string') return piece;
  return piece instanceof RegExp ? piece.source : piece.map(sourceOf).join('|');
}

/**
 * Builds a regular expression from named pieces. Each piece becomes a group of its own that captures
 * nothing, and a list means "one of these".
 */
export const pattern =
  (flags = '') =>
  (around: TemplateStringsArray, ...pieces: Piece[]): RegExp =>
    new RegExp(String.raw(around, ...pieces.map((piece) => `(?:${sourceOf(piece)})`)), flags);

/** Any of these words or phrases, whole and in any case. */
export const wholeWords = (words: Piece, flags = 'i'): RegExp => pattern(flags)`\b${words}\b`;

/** A piece that matches the text as it is written. */
export const literal = (text: string): string => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');

/**
 * `\s*` and `[ \t]*` for the start of a pattern. They take a run only from its first character: tried from
 * every character, a long run would take quadratic time.
 */
export const LEADING_SPACE = /(?:(?<!\s)\s+)?/;
export const LEADING_BLANKS = /(?:(?<![ \t])[ \t]+)?/;

/** A whole run of white space that holds a line break, taken in linear time. */
export const LINE_GAP = /(?<!\s)[^\S\n]*\n\s*/;
