import type { MemoryBrain } from '../../../src/core/brain/memory';
import { tieBetween } from '../../world/world';
import { keep, town } from '../surroundings';
import { oneLine } from '../words';
import { entryOf, openEntry, presentWhen } from './store';

type Leaning = 'cold' | 'warm';

const SIGNS: [Leaning, RegExp][] = [
  [
    'cold',
    /\b(?:angry|annoy|betray|cruel|disappoint|distrust|fed up|furious|hurt|irritat|offend|resent|rude|stung|wary)/i,
  ],
  [
    'warm',
    /\b(?:ador|affection|close|dear|fond|forgiv|glad|grateful|kind|lov|proud|sweet|touched|trust|warm)/i,
  ],
];

const leaningOf = (text = ''): Leaning | undefined => SIGNS.find(([, signs]) => signs.test(text))?.[0];

/**
 * Every reply says how the Zoi feels, in new words each time, and a stored opinion cannot be tried again.
 * So only a change of heart is kept, and never over the player's own words.
 */
function isChangeOfHeart(owner: string, about: string, text: string): boolean {
  const { opinion } = entryOf(owner, about);
  if (opinion && opinion.by !== 'ai') return false;
  const { Friendship } = tieBetween(town(), Number(owner), Number(about)).values;
  const before = leaningOf(opinion?.t) ?? (Friendship < 0 ? 'cold' : 'warm');
  return (leaningOf(text) ?? before) !== before;
}

export const opinions = {
  opinion: (owner, about) => entryOf(owner, about).opinion ?? null,
  opinionWhen: ({ when }) => (when?.wd ? `since ${when.wd} ${when.t}` : 'for a while now'),

  setOpinion(owner, about, text, by) {
    const t = oneLine(text);
    const changes =
      by === 'ai' ? isChangeOfHeart(owner, about, t) : t !== (entryOf(owner, about).opinion?.t ?? '');
    if (!changes) return false;
    openEntry(owner, about).opinion = t ? { t, by, when: presentWhen() } : undefined;
    keep();
    return true;
  },
} satisfies Partial<MemoryBrain>;
