/** The rules, with the word list and the words that the player has taught them on this device. */
import { device } from '../../core/host-env';
import { asListed, check, isOk } from './check';
import { suggest } from './suggest';
import { ranks } from './word-list';

const LEARNED_KEY = 'hc_spell_learned';
const MAX_LEARNED = 500;

const asTexts = (list: unknown): string[] => (Array.isArray(list) ? list.map(String) : []);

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

const isPlain = (word: string): boolean => ranks().has(word) || learned().has(word);

export const spell = {
  isOk: (word: string) => isOk(word, isPlain),
  check: (text: string, skipAt = -1) => check(text, skipAt, isPlain),
  suggest: (word: string) => suggest(word, ranks()),
  words: (): string[] => [...learned()],
  learn(word: string): void {
    if (word) keep([...learned().add(asListed(word))].slice(-MAX_LEARNED));
  },
  setWords(list: readonly string[]): void {
    const first = asTexts(list).slice(0, MAX_LEARNED);
    keep(first.map((word) => word.toLowerCase()));
  },
};
