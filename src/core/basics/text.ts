/** Any value as text: a string as it is, anything else as JSON, or its plain form when it has no JSON. */
export function asText(value: unknown): string {
  if (typeof value === 'string') return value;
  try {
    return JSON.stringify(value) ?? String(value);
  } catch {
    return String(value);
  }
}

/** A value as log data, cut to `max` characters. */
export const brief = (value: unknown, max = 1000): string => asText(value).slice(0, max);

/** The first `max` characters, and `end` if more was there. Never half an emoji, which strict services refuse. */
export const cutAt = (text: string, max: number, end = ''): string =>
  text.length <= max ? text : text.slice(0, max).replace(/[\uD800-\uDBFF]$/, '') + end;

/** A letter or digit of any script, where `\w` knows only the English ones. */
export const LETTER = /[\p{L}\p{M}\p{N}]/u;

/**
 * Where a sentence of any script ends, with the quotes and brackets that close there. It begins only where a run of
 * marks does, or a model that loops on dots would hold the phone up.
 */
export const SENTENCE_END = /(?<![.!?…؟۔।])[.!?…؟۔।]+["'”」)\]]*(?=\s|$)|[。！？]+["'”」)\]]*/g;

/** Whether a language, in the words of whoever typed it, is another than English. */
export const isForeign = (language: string): boolean => /\S/.test(language) && !/english/i.test(language);

/** What NFKD leaves whole although people type it with plain letters. */
const PLAIN_LETTERS: Record<string, string> = { ı: 'i', ß: 'ss', đ: 'd', ø: 'o', ł: 'l', æ: 'ae' };

/** A name for comparing, since nobody types "İrem", "José", "O’Brien" or "김 민준" with every mark and blank. */
export const plainName = (name: string): string =>
  name
    .normalize('NFKD')
    .replace(/[\u0300-\u036F\u064B-\u0655\s'’-]/g, '')
    .toLowerCase()
    .replace(/[ıßđøłæ]/g, (letter) => PLAIN_LETTERS[letter] ?? letter);

/** With 0 to 9 for the digits of a Japanese, Arabic or Persian keyboard. */
export const plainDigits = (typed: string): string =>
  typed.normalize('NFKC').replace(/[٠-٩۰-۹]/g, (digit) => String(digit.charCodeAt(0) & 15));

/** The words of whatever was thrown. */
export function errorText(error: unknown): string {
  return asText((isRecord(error) && error.message) || error);
}

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const pad2 = (n: number): string => (n < 10 ? `0${n}` : String(n));

/** "8:05 PM". Composed by hand: the game's web view has no locale formatting to rely on. */
export const twelveHour = (hour: number, minute: number): string =>
  `${hour % 12 || 12}:${pad2(minute)} ${hour < 12 ? 'AM' : 'PM'}`;

/** For the game's own toasts and notices, whose font has no emoji. */
export function stripEmoji(text: string | null | undefined): string {
  return (text ?? '')
    .replace(/[\u{10000}-\u{10FFFF}\u2600-\u27BF]|\uFE0F|\u200D|\u20E3/gu, '')
    .replace(/[ \t]{2,}/g, ' ')
    .trim();
}

export const fullName = (person: { first_name?: string; last_name?: string }): string =>
  `${person.first_name ?? ''} ${person.last_name ?? ''}`.trim();

/** The same with the last name first as well, as much of the world says it. */
export const fullNames = (person: { first_name?: string; last_name?: string }): string[] => [
  fullName(person),
  fullName({ first_name: person.last_name, last_name: person.first_name }),
];

export const firstWord = (text: string): string => text.trim().split(/\s+/)[0] ?? '';

/** All-digit ids are Ruza; any other id stands for the player. */
export const isZoi = (id: unknown): boolean => /^\d+$/.test(String(id));

/** In the order of `Date.getDay()`, and spelled as the game spells them. */
export const WEEKDAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

export const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];

/** The same number for the same id, to choose something for somebody for good. */
export const idHash = (id: string): number =>
  id.split('').reduce((sum, char) => (sum * 31 + char.charCodeAt(0)) >>> 0, 0);
