/*
 * Lets a Zoi share news as a story told in steps, one step to an answer. How far it has come is
 * not stored: it is worked out anew from the chat's texts, by looking for the steps they echo. The
 * topic asks for that state first, then tests the sentence for a wish for news, a wish for more or
 * the story's subject, and hands over the next step. Position in the list is all that numbers a
 * step, so one inserted before the last step told is passed over in that chat.
 */
import { fullName } from '../../../world/person';
import { isEchoOf } from '../fresh';
import type { Scene } from '../scene';
import type { Topic } from '../topic';

/** What is on somebody's mind, told a step at a time. A story that a save's chat has begun goes on from there. */
const STORIES: Record<string, [about: RegExp, ...steps: string[]]> = {
  'Sora Lindqvist': [
    /\b(?:felix|amara|coffees|clinic|he|him)\b/,
    'Felix just ordered TWO coffees and walked toward the clinic.',
    'It HAS to be for Amara. | One was her exact order, and he had it written on his hand.',
    'He was wearing the good cardigan, too. | Two years I’ve waited for this.',
    'UPDATE. He walked past the clinic door. Twice. | He is now talking to a lamp post.',
    'SHE CAME OUT. She took the cup. | She’s laughing!! Amara!! Laughing!!',
    'He’s back and he just tried to pay me with his library card. | That’s all I have, I need to lie down.',
  ],
  'Jun Park': [
    /\b(?:fridge|sketchbook)\b/,
    'A sketchbook. In the fridge. Next to the soup.',
    'Second shelf. I assumed it was a creative decision.',
    'It has been moved to the table. The drawings are cold but stable.',
    'The soup, meanwhile, is for eating. I mention it because nobody has.',
  ],
  'Grace Yoon': [
    /\b(?:tulips?|garden|jacket)\b/,
    'The tulips have come up... | Forty-one of them. I counted.',
    'They are all red but one. He must have slipped a yellow one in to tease me.',
    'Arthur came by to admire them and stayed for three cups of tea... I cannot think why.',
  ],
  'Hana Park': [
    /\b(?:band|gig|bass)\b/,
    'The band might have a gig. | It’s not a big deal.',
    'Friday, at the festival. Milo dropped both sticks when they told us.',
    'You can come if you stand at the back. | And don’t wave.',
  ],
  'Theo Yoon': [
    /\b(?:scheme|idea|invest)\b/,
    'Ok so. Business idea. | Coffee, delivered by skateboard.',
    'Did a test run. About a third of the coffee arrived.',
    'All I need is lids. And twenty till Friday.',
  ],
  'Amara Okafor': [
    /\b(?:felix|coffees)\b/,
    'Felix brought me a coffee today. He said he had a spare.',
    'Nobody has a spare with my exact order. I am a doctor. I notice things.',
    'If he hasn’t asked me by Friday, I’ll do it myself.',
  ],
  'Felix Brandt': [
    /\b(?:amara|coffees|clinic)\b/,
    'I happened to be passing the clinic with a spare coffee. That is all. | Does everybody know?',
    'I had prepared some remarks. What came out was “this is hot”.',
    'She did laugh, though. Kindly, I think. I have thought of little else.',
  ],
  'Rosa Marino': [
    /\b(?:horoscope|stars)\b/,
    'The stars say there’s a wedding coming to this town!',
    'I’m not naming names, but one of them smells of library books.',
    'I have already sketched the cake. Four tiers!',
  ],
  'Sam Whitlock': [
    /\b(?:beagle|dog|suspect)\b/,
    'Incident at 07:40. One slipper, destroyed.',
    'The suspect was found under the bed with the evidence. He wagged.',
    'Released without charge. He has a very good face.',
  ],
  "Maeve O'Neill": [
    /\bcanoe\b/,
    'So I went out for milk and, long story short, we own a canoe.',
    'The man said it only leaks when it’s wet, and that seemed fair at the time.',
    'It’s in the hall. I’ve put coats on it. I don’t think anybody has noticed.',
  ],
  'Leila Haddad': [
    /\b(?:nour|baby|toddler)\b/,
    'Nour has learned the word no. In three languages.',
    'She used all three on a sock this morning.',
    'We negotiated. She is wearing one sock and I have lost a spoon.',
  ],
  'Arthur Bell': [
    /\b(?:swifts?|birds?)\b/,
    'The swifts are back, three days earlier than last year.',
    'A pair has taken the eaves above my bedroom, without a word about rent.',
    'Walter always spotted them first. I find I still look round to tell him.',
  ],
};

/**
 * Tested on plain text, which has lost its capitals and apostrophes, hence "whats". "tell me
 * something funny" is kept out, since a step of the story would not answer it.
 */
const WANTS_NEWS =
  /\b(?:whats new|what is new|any(?:thing)? (?:news|new|gossip|updates?)|tell me (?:something(?! funny)|a story)|gossip|the tea|whats happening)\b/;
/**
 * The first half must fit the whole sentence, lead-ins included: "omg no way" counts, and so does
 * a bare "why", but "why are you late" does not. The second half may stand anywhere in it.
 */
const WANTS_MORE =
  /^(?:oh |wait |omg |haha |lol |and |so |but )*(?:no way|really|seriously|omg|oh my god|wow|wha+t|why|who|how come|finally|oo+h|no+|and|then|stop|(?:ha)+|lol|(?:haha )?oops|aw+|nice|cute)$|\b(?:no way|tell me (?:more|everything)|go on|keep going|what (?:happen\w*|else|now|next)|then what|and then|spill|details|updates?|youre (?:kidding|joking)|keep me posted)\b/;

/**
 * A pronoun is taken to point back at the story, unless "going", "time" or "you" shows that the
 * talk has moved on, as in "what time is it". "her" counts in "i called her" but not in "i like
 * her hat".
 */
const STAYS_ON_IT =
  /^(?!.*\b(?:going|time|you)\b).*\b(?:it|that|thats|they|them|he|hes|him|she|her(?! \w)|who|whom)\b/;

/**
 * The step after the last one told, and whether the Zoi's newest texts were part of the story. Once all that
 * was told of it has become memories, it is over: they do not say how far it came.
 */
export function storyOf({ me, themName, said, justSaid, remembered }: Scene) {
  const [about, ...steps] = STORIES[fullName(me)] ?? [];
  // One mention of the other's name in any step bars the whole story, so Sora does not tell Amara
  // about Amara.
  if (!about || steps.some((step) => step.includes(themName))) return null;
  // The furthest step echoed counts, not how many were: with the first and third found this gives
  // 2, and the second is not gone back to. Without an echo it is -1.
  const toldIn = (texts: string[]) => steps.map((step) => isEchoOf(step, texts)).lastIndexOf(true);
  const isLive = toldIn(justSaid) >= 0;
  // An echo at index 2 makes three steps told. Memories are consulted only when the chat's texts
  // echo nothing, and then one remembered step closes the whole story.
  const told = toldIn(said) + 1 || (toldIn(remembered) >= 0 ? steps.length : 0);
  // Past the last step `next` is undefined, which is how callers see the end. `begun` stays true
  // then.
  return { about, isLive, begun: told > 0, next: steps[told] };
}

export const STORY: Topic = {
  hears({ plain, written }, scene) {
    const story = storyOf(scene);
    const wantsNews = WANTS_NEWS.test(plain);
    if (!story) return wantsNews;
    // "he" and "him" belong to Sora's pattern, but mean Felix only while the story is being told.
    // Otherwise they are taken out first, so that "is he home" does not set it off.
    const named = story.about.test(story.isLive ? plain : plain.replace(/\b(?:he|him)\b/g, ''));
    // A reaction counts only right after a step, as "really" or "nice" could be about anything
    // else. The emoji are looked for in `written` because plain text keeps just letters and
    // digits.
    const wantsMore =
      story.isLive && (WANTS_MORE.test(plain) || STAYS_ON_IT.test(plain) || /👀|😱/.test(written));
    // With all steps told, merely naming the subject gets no answer from here. Only a wish for
    // news or more does.
    if (!story.next) return wantsNews || wantsMore ? { cue: 'toldAll' } : null;
    return (wantsNews || wantsMore || named) && { lines: { any: [story.next] } };
  },
  emoji: ['👀'],
  lines: {
    toldAll: [
      'That’s everything so far. You’ll be the first to hear.',
      'Nothing more yet! Your turn, what’s new with you?',
    ],
    any: [
      'Not much! I’ve been {pastime} whenever I get the chance.',
      'My only news is another run-in with {dislike}. I lost.',
      'All quiet here. I was hoping you’d have something.',
    ],
  },
};
