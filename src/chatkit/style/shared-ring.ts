import { type MaybeText, oneLine, textOf } from '../words';

const SHARED_MAX = 48;
const MIN_WORDS = 3;

const NOT_IN_A_KEY = /[^a-z0-9\s\u00C0-\uFFFF]/g;
const BETWEEN_SENTENCES = /(?<=[.!?])\s+/;

/** The newest sentences of every chat on the page, oldest first. Never stored. */
const sharedRing: { zoi: string; s: string }[] = [];

/** What two sentences have in common when they differ only in case and punctuation. */
export const plainKey = (text: MaybeText): string =>
  oneLine(textOf(text).toLowerCase().replace(NOT_IN_A_KEY, ''));

/** Everybody says "good night", so only a longer sentence counts as copied from another Zoi. */
export const keyCounts = (key: string): boolean => key.split(' ').length >= MIN_WORDS;

export const sentencesOf = (text: MaybeText): string[] =>
  textOf(text)
    .split(BETWEEN_SENTENCES)
    .map((sentence) => sentence.trim())
    .filter(Boolean);

/** Notes what a Zoi has just sent. */
export function sharedNote(zoi: string | number, texts: readonly MaybeText[]): void {
  const keys = texts.flatMap(sentencesOf).map(plainKey).filter(keyCounts);
  sharedRing.push(...keys.map((s) => ({ zoi: String(zoi), s })));
  sharedRing.splice(0, sharedRing.length - SHARED_MAX);
}

/** The keys of what the other Ruza sent lately. */
export const sharedLately = (zoi: string | number): string[] =>
  sharedRing.filter((entry) => entry.zoi !== String(zoi)).map(({ s }) => s);
