/*
 * Answers questions about the Zoi: who they are, what they like, and what they make of something
 * the other brings up. The simpler topics pair a pattern with lines, while four read the sentence
 * with a function that returns a cue for the set of lines and the words for their slots, or null
 * when the sentence is not for them. Those four weigh what was named against the person's likes
 * and dislikes, or roll where these do not settle it. The roll depends on nothing but the name and
 * the wording, so no answer has to be stored.
 */
import { contentReader, wordsOf } from '../../../../src/chatkit/repeats/stems';
import { pickOf, unitOf } from '../../../../src/chatkit/style/random';
import type { Person } from '../../../world/person';
import type { Topic } from '../topic';
import { clauseOf, turnedRound } from '../words';

/**
 * The first row that matches wins, and its words may stand anywhere in what was asked: "films"
 * finds the row for film, and "pet food" gets a dish, because food comes before pet.
 */
const FAVOURITES: [RegExp, string[]][] = [
  [/food|dish|meal/, ['dumplings', 'a proper fish stew', 'anything with melted cheese']],
  [/colou?r/, ['sea green', 'mustard yellow', 'dark blue']],
  [
    /movie|film|show|book/,
    ['any old murder mystery', 'whatever makes me cry', 'anything with a heist in it'],
  ],
  [/song|music|band/, ['old soul records', 'anything I can sing badly', 'whatever they play on the pier']],
  [/animal|pet/, ['otters', 'big stupid dogs', 'crows']],
  [/season/, ['spring', 'autumn', 'summer']],
  [/place|spot/, ['the end of the pier', 'Blossom Park', 'the window seat at the cafe']],
  [/drink/, ['very strong tea', 'hot chocolate', 'lemonade']],
];

const stems = (words: string): string[] => contentReader([])(wordsOf(words));

/**
 * One shared stem is enough, so a like of several words can be touched by any one of them. An
 * empty list touches nothing.
 */
const touches = (things: string[], words: string): boolean =>
  things.flatMap(stems).some((stem) => stems(words).includes(stem));

/** A taste that the world does not state is rolled from the name, so it is the same whenever it is asked. */
const tasteRoll = (me: Person, thing: string): number => unitOf(`${me.first}:${thing}`);

/**
 * Likes are checked first, so a thing that touches both lists is liked. What belongs to the other
 * arrives as "your cat" and is never met with "cool", though a stated dislike still counts. For
 * the rest a roll of 0.59 gives "fond" and 0.6 gives "cool". The four words are keys of the lines
 * that use them, and must be renamed together.
 */
function verdict(me: Person, thing: string): string {
  if (touches(me.likes, thing)) return 'liked';
  if (touches(me.dislikes, thing)) return 'disliked';
  return /^y?our /.test(thing) || tasteRoll(me, thing) < 0.6 ? 'fond' : 'cool';
}

/** Questions about the Zoi themselves. */
export const TASTES: Topic[] = [
  {
    hears: /\b(?:are you|youre) (?:an? |even |just an? )?(?:ai|bot|robot|real|human|npc|computer)\b/,
    lines: {
      dry: ['I’m {doing}. A machine would have found a way out of it.'],
      any: [
        'I feel real enough. My feet hurt, if that counts.',
        'As real as anybody in this town, which is a worrying thought.',
      ],
    },
  },
  {
    hears: /\b(?:who are you|who is this|whos this|your name|about yourself)\b/,
    lines: {
      any: [
        'It’s {me}! The {job}? Never shuts up about {like}?',
        '{me}. Fond of {like}, sworn enemy of {dislike}.',
      ],
    },
  },
  {
    hears: /\bwhere do you live\b/,
    lines: {
      any: [
        'In Linden Bay, like everybody else. | Why, are you coming round?',
        'Follow the smell of burnt toast.',
      ],
    },
  },
  {
    hears: /\bwhat(?:re| are) you thinking\b|\bon your mind\b/,
    lines: {
      any: ['{like}, mostly. And what’s for dinner.', 'Whether anybody has ever had enough of {like}.'],
    },
  },
  {
    hears: /\bhow old\b/,
    lines: {
      young: ['Older than everybody treats me.'],
      any: ['Old enough not to answer that.', 'Whatever you were going to guess, minus five.'],
    },
  },
  {
    hears: /\bwhat(?: time is it|s the time| day is it)\b/,
    lines: {
      any: [
        '{time} on {weekday}. It’s at the top of your phone!',
        'I make it {time}.',
        '{time}. Are you late for something?',
        'Only {time}? It feels later.',
      ],
    },
  },
  {
    hears: /\b(?:happy birthday|my birthday)\b/,
    emoji: ['🎂'],
    lines: {
      any: [
        'A birthday calls for cake, and I won’t hear otherwise.',
        'Any excuse for candles! We should mark it properly.',
      ],
    },
  },
  {
    hears: ({ plain, asks }, { me }) => {
      const kind = /\byour favourite (.+)/.exec(plain)?.[1];
      // Without `asks`, a remark such as "your favourite song is on" would be answered as a
      // question.
      if (!kind || !asks) return null;
      const options = FAVOURITES.find(([words]) => words.test(kind))?.[1];
      // The roll is seeded with the row's options and not with the word asked, so "movie" and
      // "film" get the same pick. Editing a row changes the seed, and may change a Zoi's
      // favourite. With no row there is no pick, and the "torn" lines do without one.
      return {
        cue: !options && 'torn',
        slots: { pick: options && pickOf(options, tasteRoll(me, options.join())) },
      };
    },
    lines: {
      torn: [
        'Don’t make me choose! Ask me about {like}, there I have opinions.',
        'It changes every week. What’s yours?',
      ],
      any: ['{pick}, no contest. | What’s yours?', 'Easy. {pick}.', 'I always come back to {pick}.'],
    },
  },
  {
    hears:
      /\bwhat do you (?:like|love|enjoy)(?: to do| doing| most)?$|\b(?:hobby|hobbies|for fun|free time|spare time)\b/,
    opens: true,
    lines: {
      any: [
        '{likes}. | Give me a free hour and you’ll find me {pastime}.',
        'Mainly {like}. I can go on about it, be warned.',
      ],
    },
  },
  {
    hears: /\bwhat (?:do you (?:hate|dislike)|annoys you)\b|\bpet peeves?\b/,
    lines: { any: ['{dislike}. Don’t get me started.', 'Top of the list is {dislike}, and it’s not close.'] },
  },
  {
    hears: ({ written, asks }, { me }) => {
      // Needs `written`, because the comma marks where the choice begins: "Which is better, cats
      // or dogs?" yields "cats" and "dogs". "Is it hot or cold?" loses its "is it". Without a
      // match the list is empty.
      const [, ...options] =
        /(?:^|[,:] |prefer |rather |better )(?:is (?:it|he|she) )?([\w ]{2,24}?) or ([\w ]{2,24})\W*$/i.exec(
          written,
        ) ?? [];
      // "Coming or not?" has the shape of a choice but names no two things to pick from, so words
      // like these turn it away.
      if (!asks || options.length === 0 || /\b(?:you|not|what|i)\b/i.test(options.join(' '))) return null;
      // If both options are liked, the one named first wins. If neither is, the roll is seeded
      // with the two in the order given, so swapping them is a new roll.
      const liked = options.find((option) => touches(me.likes, option));
      return { slots: { pick: (liked ?? pickOf(options, tasteRoll(me, options.join()))).toLowerCase() } };
    },
    lines: {
      any: ['{pick}, obviously.', '{pick}. I didn’t even have to think.', 'Tough one. I’ll say {pick}.'],
    },
  },
  {
    hears: ({ written }, { me }) => {
      const asked = /\b(?:you (?:like|love|enjoy|into)|you (?:think|feel) (?:of|about)) (.+)/i.exec(
        written,
      )?.[1];
      // "Do you like my new hat, Sora?" is cut at the comma and turned round into "your new hat",
      // ready for the lines and for the verdict. Without a match the empty string passes through
      // and ends in null below.
      const thing = turnedRound(clauseOf(asked ?? ''));
      // "it" or "to swim" would leave the lines with no thing to name.
      if (!thing || /^(?:it|that|this|to)\b/.test(thing)) return null;
      return { cue: verdict(me, thing), slots: { thing } };
    },
    lines: {
      liked: [
        '{thing}? Only more than most people I know.',
        'Are you joking? I could talk about {thing} all day.',
      ],
      disliked: [
        '{thing}? Can’t stand it. You know this.',
        'Please don’t bring up {thing}, I was having a nice {daypart}.',
      ],
      fond: ['{thing}? Yes, I’m a fan.', 'I’ve got a soft spot for {thing}, actually. Why do you ask?'],
      cool: [
        '{thing}? I can take it or leave it. Give me {like} any day.',
        'Never really saw the appeal of {thing}. Convince me.',
      ],
    },
  },
  {
    hears: ({ written }, { me }) => {
      const [, verb = '', words = ''] =
        /\bi (?:really |just )?(like|love|hate) (?!it\b|that\b|this\b|how\b|when\b|to\b)(.+)/i.exec(
          written,
        ) ?? [];
      // The clause is cut first, since the ending is only found at the very end: "jazz so much!"
      // loses its "!", then " so much", and leaves "jazz".
      const thing = turnedRound(clauseOf(words).replace(/ (?:so much|too|a lot)$/, ''));
      // Agreement means the same side: a hate is held against the dislikes, a like or love against
      // the likes.
      const agree = /hate/i.test(verb) ? touches(me.dislikes, thing) : touches(me.likes, thing);
      // Hating what the Zoi does not dislike gives "loathed". A like or love that is not shared
      // gives false, naming no special set, and the `any` lines are worded for that case.
      return thing
        ? { cue: agree ? 'agreed' : verb.toLowerCase() === 'hate' && 'loathed', slots: { thing } }
        : null;
    },
    lines: {
      agreed: ['Finally, somebody who understands about {thing}!', 'Same. This is why we get on.'],
      loathed: ['That’s how I feel about {dislike}.', 'What did {thing} ever do to you?'],
      any: [
        '{thing}? I can see that. For me it’s {like}.',
        'I didn’t know that about you! What got you into {thing}?',
      ],
    },
  },
];
