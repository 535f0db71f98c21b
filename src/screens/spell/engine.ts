/** The rules, with the word list and the words that the player has taught them on this device. */
import { fullName } from '../../core/basics/text';
import { device } from '../../core/host-env';
import { knownOwnerName, session } from '../../core/session';
import { asListed, check, type IsPlain, isOk } from './check';
import { ALSO_PLAIN } from './more-words';
import { suggest } from './suggest';
import { ranks } from './word-list';

const LEARNED_KEY = 'hc_spell_learned';
const MAX_LEARNED = 500;

/**
 * Anything that is not an array counts as an empty list, so a stored value of the wrong shape
 * costs the learned words but no error.
 */
const asTexts = (list: unknown): string[] => (Array.isArray(list) ? list.map(String) : []);

/**
 * Undefined until the first read. From then on this set is what counts, and the device is only
 * written to.
 */
let kept: Set<string> | undefined;

/** The oldest first. */
function learned(): Set<string> {
  kept ??= new Set(asTexts(device.getJson(LEARNED_KEY)));
  return kept;
}

function keep(words: string[]): void {
  kept = new Set(words);
  device.setJson(LEARNED_KEY, [...kept]);
}

/** Of everybody in the phone, and its owner. */
function names(): Set<string> {
  // Hyphens split a name too, because `check` ends a word at one: "Anna-Lena" must be known as
  // "anna" and "lena".
  const full = [knownOwnerName(), ...session.contacts.map(fullName)].join(' ');
  return new Set(asListed(full).split(/[\s-]+/));
}

/**
 * The sets are fetched once per call, not per word, so a new contact counts from the next check
 * on.
 */
function plainWords(): IsPlain {
  const [listed, taught, people] = [ranks(), learned(), names()];
  return (word) => [listed, taught, people, ALSO_PLAIN].some((words) => words.has(word));
}

export const spell = {
  isOk: (word: string) => isOk(word, plainWords()),
  check: (text: string, skipAt = -1) => check(text, skipAt, plainWords()),
  suggest: (word: string) => suggest(word, ranks()),
  words: (): string[] => [...learned()],
  learn(word: string): void {
    // Adding a word already held leaves it in its old place. At 500 words a new one pushes out the
    // oldest.
    if (word) keep([...learned().add(asListed(word))].slice(-MAX_LEARNED));
  },
  setWords(list: readonly string[]): void {
    const first = asTexts(list).slice(0, MAX_LEARNED);
    keep(first.map((word) => word.toLowerCase()));
  },
};
