import type { Scene } from '../scene';
import type { Speaker } from '../speaker';
import type { Lines, Topic } from '../topic';
import { isCruel, isThreat } from './feelings';

/** The last straw. Where the phone's own code reads the texts, it is that which sets the block. */
export const CRUELTY: Topic = {
  hears: ({ written }) => isCruel(written) || isThreat(written),
  tone: 'hostile',
  bond: -3,
  feel: 'Hurt, and done with them',
  blocks: 'they were cruel',
  lines: {
    formal: ['I will not be spoken to like that. Goodbye.'],
    any: [
      'Wow. No. | Don’t text me again.',
      'I don’t have to read this. We’re done.',
      'That’s it, {you}. Goodbye.',
    ],
  },
  thoughts: { any: ['My hands are shaking.', 'I never thought {you} had that in them.'] },
};

/** The prompt says who has blocked the texter only when a good word was asked for. */
export const GOOD_WORD: Topic = {
  hears(_, { prompt }) {
    const blocker = /^(\S+) has blocked .*good word is up to you/m.exec(prompt)?.[1];
    return blocker ? { slots: { blocker } } : null;
  },
  lines: {
    sour: ['You made that bed yourself.'],
    any: [
      'Oh, {you}. What did you say? | I’ll talk to {blocker}.',
      'Leave it with me. I’ll go round to {blocker} now.',
      'I’ll have a word with {blocker}. No promises.',
    ],
  },
};

const GRIEVANCES: [stated: RegExp, Lines][] = [
  [
    /You rang .+, who (?:didn't pick up|declined the call)/,
    { any: ['I tried to ring you, you know.', 'So you can text, but not pick up?'] },
  ],
  [/hung up on you\./, { any: ['You hung up on me, by the way.'] }],
  [
    /text after text|sending you the same thing/,
    { any: ['One at a time, please.', 'I saw it the first time.'] },
  ],
  [/went quiet on you|left your question unanswered/, { any: ['Oh, there you are.', 'Look who’s alive.'] }],
];

/** What the Zoi says first, when the prompt tells them how they were treated. */
export function grievanceIn({ prompt }: Scene, { say }: Speaker): string[] {
  const lines = GRIEVANCES.find(([stated]) => stated.test(prompt))?.[1];
  return (lines && say(lines)?.texts) ?? [];
}
