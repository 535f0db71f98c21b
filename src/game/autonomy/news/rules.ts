import { isZoi } from '../../../core/basics/text';
import type { AgeWord, NewsItem } from '../../../core/brain/town/news';
import { NO_PHONE } from '../../../world/ages';

const NEWS_ADULT = ['Youth', 'Adult', 'Old', 'Elderly'];
const TEEN_WORDS: Record<string, AgeWord> = { LowTeen: 'lowteen', HighTeen: 'highteen' };

/** The record's word for a kind of tie. It has none for the other kinds. */
export const NEWS_TIE: Record<string, string> = {
  partner: 'partner',
  family: 'family',
  best: 'close',
  friend: 'friend',
  rival: 'acquaintance',
  stranger: 'stranger',
};

/** A stage that the game adds later is never taken for grown. */
export function ageWord(stage: string): AgeWord {
  if (NO_PHONE.includes(stage)) return 'child';
  return NEWS_ADULT.includes(stage) ? 'adult' : (TEEN_WORDS[stage] ?? 'unknown');
}

export const idsAmong = (...ids: unknown[]): string[] => [...new Set(ids.filter(Boolean).map(String))];

export const peopleIn = (item: NewsItem): string[] =>
  idsAmong(item.actor, item.target, ...(item.with ?? []), ...(item.learnedBy ?? []).map(({ zoi }) => zoi));

function judgedPair({ actor, target, teller, about = [] }: NewsItem, isRomance: boolean): unknown[] {
  if (actor && target) return [actor, target];
  if (!isRomance) return [];
  return actor ? [actor, about[0]] : [about[0], target || about[1] || teller];
}

/** The two Ruza by whose tie the record will judge the item, if there are two. */
export function heldPair(item: NewsItem, isRomance: boolean): [string, string] | null {
  const [a, b] = idsAmong(...judgedPair(item, isRomance));
  return a && b && isZoi(a) && isZoi(b) ? [a, b] : null;
}

export function whoKnows({ knows }: NewsItem): { witnesses: string[]; hearers: string[] } {
  const by = (...ways: string[]) =>
    Object.entries(knows ?? {})
      .filter(([, knowing]) => knowing && !knowing.forgotten && ways.includes(knowing.how ?? ''))
      .map(([id]) => id);
  return { witnesses: by('saw'), hearers: by('gossip', 'rumour') };
}
