import { isRecord } from '../core/basics/text';
import { pattern } from './pattern';

/** The kit's callers include outside code, which may pass null or undefined in place of a text. */
export type MaybeText = string | null | undefined;

/** People's names, as a list or in one text. */
export type Names = MaybeText | readonly string[];

export const textOf = (text: unknown): string => String(text ?? '');

/** One value or a list of them, as a list. */
export const listOf = <T>(given: T | readonly T[] | null | undefined): T[] => ([] as T[]).concat(given ?? []);

export const distinct = <T>(list: readonly T[]): T[] => [...new Set(list)];

/** Accented and non-Latin letters count, and so do emoji; dots and punctuation do not. */
export const hasWords = (text: string): boolean => /[A-Za-z0-9\u00C0-\uFFFF]/.test(text);

export const startsWithCapital = (text: string): boolean => /^[A-Z]/.test(text);

export const capitalised = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

/** A lone space is no match: this runs over every text of a request, and would rewrite each word's gap. */
export const singleBlanks = (text: string): string => text.replace(/[ \t]{2,}|\t/g, ' ');

/** Unlike `singleBlanks`, it leaves a lone tab. */
export const foldBlanks = (text: string): string => text.replace(/[ \t]{2,}/g, ' ');

/** Closes the gaps that a removal leaves. */
export const tidyBlanks = (text: string): string => foldBlanks(text).trim();

export const oneLine = (text: string): string => text.replace(/\s{2,}|[^\S ]/g, ' ').trim();

/** A face whose eyes a rule that tidies punctuation would take for a stray colon or semicolon. */
export const COLON_FACE = /[:;][-']?[)(DPpOo/3\]|](?=[\s.,!?]|$)/;

/** A blank that nobody types before a mark. The one before a face stays. */
export const BLANK_BEFORE_A_MARK = pattern('g')` (?=[,.;:!?])(?!${COLON_FACE})`;

export const closeUpStops = (text: string): string => text.replace(/(?<!\s)\s+(?=[,.!?])/g, '');

/** The JSON object that the whole text spells, or null. */
export function parsedObject(text: string): Record<string, unknown> | null {
  try {
    const value: unknown = JSON.parse(text);
    return isRecord(value) ? value : null;
  } catch {
    return null;
  }
}
