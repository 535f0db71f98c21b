/*
 * Finds written laughs and rewrites or removes them. Two families are kept apart: the lol kind,
 * which tameLaughs turns into "haha" or takes out, and haha or hehe, which it leaves as they are.
 * Links are never altered: the single replacements skip over them, and tameLaughs passes by a text
 * that has one.
 */
import { hasLink, matchesOutsideLinks, replaceOutsideLinks } from '../../links';
import { LEADING_BLANKS, pattern, wholeWords } from '../../pattern';
import {
  BLANK_BEFORE_A_MARK,
  COLON_FACE,
  hasWords,
  type MaybeText,
  singleBlanks,
  startsWithCapital,
  textOf,
} from '../../words';

const LAUGH_WORD = wholeWords(/lo+l+|lmf?a+o+|rofl+/, 'gi');
const HAHA_WORD = wholeWords(/haha+|hehe+/, 'gi');
const ANY_LAUGH = pattern('gi')`${[LAUGH_WORD, HAHA_WORD]}`;

/**
 * Not global, since test() on a global pattern would start where the last match ended.
 */
const OPENING_LAUGH = pattern('i')`^${LAUGH_WORD}`;
const LAUGH_WITH_ITS_COMMA = pattern('gi')`${LEADING_BLANKS}(?:,[ \t]*)?${LAUGH_WORD}`;
/**
 * The lookahead runs before every character, so "lol :P kidding" loses its blank but keeps the
 * colon of ":P".
 */
const OPENING_MARKS = pattern()`^(?:(?!${COLON_FACE})[\s,;:.!])+`;
const SMALL_FIRST_LETTER = /^[a-z\u00E0-\u00FF]/;

/**
 * search() ignores lastIndex, so the global flag carries nothing over between calls.
 */
export const hasLaugh = (text: string): boolean => text.search(ANY_LAUGH) >= 0;

export const laughsOutsideLinks = (text: string): boolean => matchesOutsideLinks(text, ANY_LAUGH).length > 0;

/** "haha" in the letter case of the laugh it replaces. */
function hahaFor(laugh: string): string {
  if (!/[a-z]/.test(laugh)) return 'HAHA';
  return startsWithCapital(laugh) ? 'Haha' : 'haha';
}

export const lolToHaha = (text: string): string => replaceOutsideLinks(text, LAUGH_WORD, hahaFor);

/** `laugh` is asked once for each haha or hehe, in their order. */
export const hahaTo = (text: string, laugh: () => string): string =>
  replaceOutsideLinks(text, HAHA_WORD, laugh);

function withoutLaughs(text: string): string {
  const opening = text.trimStart();
  // Read before the cut, as the capital goes with the laugh: "Lol, état stable" must become "État
  // stable".
  const tookTheCapital = OPENING_LAUGH.test(opening) && startsWithCapital(opening);
  const rest = singleBlanks(text.replace(LAUGH_WITH_ITS_COMMA, ' '))
    .replace(BLANK_BEFORE_A_MARK, '')
    .replace(OPENING_MARKS, '')
    .trim();
  return (tookTheCapital ? rest.replace(SMALL_FIRST_LETTER, (letter) => letter.toUpperCase()) : rest) || text;
}

/** Mode "haha" makes every lol the Zoi's haha; "none" takes them out, unless the laugh was the whole text. */
export function tameLaughs(texts: readonly MaybeText[], mode?: MaybeText): string[] {
  return texts.map(textOf).map((text) => {
    if ((mode !== 'haha' && mode !== 'none') || text.search(LAUGH_WORD) < 0 || hasLink(text)) return text;
    // Without other words, as in "lol!", even mode "none" gives "haha!" and not a bare mark.
    const saysMore = hasWords(text.replace(LAUGH_WORD, ''));
    return mode === 'none' && saysMore ? withoutLaughs(text) : lolToHaha(text);
  });
}
