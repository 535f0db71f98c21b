/*
 * Answers small talk: unreadable typing, requests for jokes, openers that stop short, laughter,
 * “im fine” and lone hearts. Each entry pairs a test on one sentence with the lines that can
 * answer it. Two of the tests also look at the written form, for texts that have no plain words at
 * all.
 */
import type { Topic } from '../topic';

/**
 * Patterns spell “wont” and “im” in lower case without apostrophes, to fit the plain text. In the
 * entry for “im good”, the closing lookbehind turns away a bare “good” or “fine”, which may answer
 * some other question.
 */
export const BANTER: Topic[] = [
  {
    // “sdfghjkl” is caught as a run of six or more consonants, and so is any letter outside the
    // Latin script. A character typed three times in a row calls it off, so “hmmmmmm” is not taken
    // for nonsense.
    hears: ({ plain }) => /[^\p{Script=Latin}\d\s:]|[^aeiouy\d\s]{6}/u.test(plain) && !/(.)\1\1/.test(plain),
    light: true,
    lines: {
      any: ['You’ve lost me. Once more, slowly?', 'I can’t make that out. Did you sit on your phone?'],
    },
  },
  {
    hears: /\b(?:a joke|another (?:joke|one)|make me laugh|something funny|cheer me up)\b/,
    emoji: ['😄'],
    lines: {
      sour: ['I’m not here to amuse you.'],
      any: [
        'Why don’t oysters share? | They’re shellfish.',
        'I’m reading a book about anti-gravity. | Can’t put it down.',
        'What do you call a fish with no eyes? | A fsh.',
        'I used to hate facial hair. | Then it grew on me.',
      ],
    },
  },
  { hears: /^knock knock$/, lines: { any: ['Who’s there?', 'I’m going to regret this. Who is it?'] } },
  {
    hears:
      /^(?:guess what|you know what|you wont believe|can i (?:ask|tell) you|i (?:have|need|want) (?:something )?to (?:tell|talk to) you|i have a question|one more thing|(?:(?:can|could) you do me|i need) a (?:big |quick )?favou?r|i need (?:some |your )?advice|(?:do you have|have you got|got) a (?:minute|moment|sec)|(?:can we|we need to) talk)(?: \w+){0,2}$/,
    light: true,
    emoji: ['👀'],
    lines: {
      dry: ['I’m sitting down. Proceed.'],
      formal: ['You have my full attention.'],
      any: ['Go on, I’m all ears.', 'Ooh. What is it?', 'You can’t start like that and then pause!'],
    },
  },
  {
    // Laughter has to fill the sentence but for two trailing words: “haha thats great” counts,
    // “haha can you come over” does not. “jk” and “im kidding” count anywhere. A laughing emoji
    // counts only without words, or it would drown out what was said beside it.
    hears: ({ plain, written }) =>
      /^(?:a?(?:ha|he){2,}h?|lo+l|lmf?a+o+|thats (?:so )?(?:funny|hilarious))\b(?: \w+){0,2}$|\b(?:(?:just|im) (?:kidding|joking)|jk)\b/.test(
        plain,
      ) ||
      (!plain && /😂|🤣/.test(written)),
    light: true,
    opens: true,
    react: 'haha',
    emoji: ['😂'],
    lines: {
      sour: ['I don’t see what’s funny.'],
      warm: ['I love making you laugh!'],
      dry: ['I wasn’t joking, but I’ll take it.'],
      teasing: ['Thank you, I’m here all week.'],
      formal: ['I am glad to have amused you.'],
      slang: ['Lol ikr.'],
      any: ['I knew you’d like that.', 'See, this is why I text you.', 'Don’t, you’ll set me off too.'],
    },
  },
  {
    hears:
      /^(?:im |doing |all |pretty |really |very |its |it was |its going )*(?:good|fine|great|well|alright|not (?:too )?bad)(?: thanks| thank you| too)?$(?<!^good|^great|^fine|^well|^alright)|^im (?:ok|okay)$/,
    light: true,
    opens: true,
    lines: {
      dry: ['Good. Keep it that way.'],
      any: ['Glad to hear it!', 'That’s what I like to hear.', 'Good, you deserve an easy one.'],
    },
  },
  {
    // A heart after words, as in “dinner at six ❤”, is left alone so that the words get the
    // answer.
    hears: ({ plain, written }) => !plain && /❤|💕|💛|🥰|😍|😘|<3/.test(written),
    light: true,
    tone: 'kind',
    react: 'love',
    emoji: ['❤️'],
    lines: { sour: ['Hm.'], dry: ['Received and returned.'], any: ['Right back at you.', 'Aw. Same.'] },
  },
];
