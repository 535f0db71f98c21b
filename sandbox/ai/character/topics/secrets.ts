import type { Topic } from '../topic';
import { plainOf } from '../words';

/** What the player has written under Secrets on the Zoi's card. */
const ON_THE_CARD = /Only you know, and do not give away lightly: (.+)/;
const PRYING = /\b(?:secrets?|hiding|confess|not telling me|keeping (?:something |anything )?from me)\b/;
/** A shorter word could come up by chance. */
const TELLING_WORD = /\p{L}{7,}/gu;

/** They own up in the card's own words: turning "she is" into "I am" takes grammar. */
export const SECRET: Topic = {
  hears({ plain }, { prompt }) {
    const secret = ON_THE_CARD.exec(prompt)?.[1]?.replace(/[\s.]+$/, '');
    if (!secret) return PRYING.test(plain) && { cue: 'none' };
    const named = plainOf(secret)
      .match(TELLING_WORD)
      ?.some((word) => plain.includes(word));
    return (named || PRYING.test(plain)) && { slots: { secret } };
  },
  emoji: ['🤫'],
  lines: {
    sour: ['If I had a secret, you would be the last to hear it.'],
    none: ['Me? I’m an open book.', 'No secrets here. Why, what have you heard?'],
    any: [
      'If anybody ever tells you “{secret}”, act surprised. | It’s true, and it stays between us.',
      'All right. The rumour would be “{secret}”. | I’m not denying it.',
      'I’ve said too much already.',
    ],
  },
};
