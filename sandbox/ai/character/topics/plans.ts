import { capitalised } from '../../../../src/chatkit/words';
import { isPupil } from '../../../world/routine';
import type { Scene } from '../scene';
import type { Sentence, Topic } from '../topic';
import { plainOf, saidBack } from '../words';

const INVITES =
  /\b(?:(?<!\bi |\bi dont |\bi just |what do you )want to(?! know| hear| talk)|would you like to|lets(?! not| talk| see)|shall we|(?<!what )(?:we should|should we|can we)(?! talk)|fancy|(?:up|free|down) for|join (?:me|us)|meet (?:me|up)|come (?:over|round|with|to|by|and)|how about(?! you))\b/;

/** The first that fits names the plan. */
const ACTIVITIES: [RegExp, string][] = [
  [/\b(?:coffee|latte|cafe)\b/, 'coffee'],
  [/\b(?:dinner|supper)\b/, 'dinner'],
  [/\blunch\b/, 'lunch'],
  [/\b(?:breakfast|brunch)\b/, 'breakfast'],
  [/\bpizza\b/, 'pizza'],
  [/\b(?:eat|food|bite)\b/, 'food'],
  [/\b(?:drinks?|beers?|wine|bar|pub)\b/, 'a drink'],
  [/\b(?:movies?|films?|cinema)\b/, 'a film'],
  [/\bkaraoke\b/, 'karaoke'],
  [/\bparty\b/, 'a party'],
  [/\b(?:dance|dancing)\b/, 'dancing'],
  [/\b(?:run|running|jog)\b/, 'a run'],
  [/\b(?:swim|swimming|beach)\b/, 'a swim'],
  [/\b(?:walk|stroll|hike|park|pier)\b/, 'a walk'],
  [/\bshopping\b/, 'shopping'],
  [/\b(?:play|games?|chess)\b/, 'a game'],
  [/\b(?:hang|catch up|meet|come|visit)\b/, 'a catch-up'],
];

const REQUEST =
  /(?<!what |how )\b(?:(?:can|could|will|would) (?:you|u)(?: please)?|please) (?!like|rather|ever|be\b|believe|tell|say)(.+)/i;
const ORDER =
  /^(?:go (?!on\b|figure)|(?:clean|tidy|buy|bring|pick|get|take|feed|make|wash|cook|finish|save) ).+/i;

const DAY =
  /\b(?:tonight|tomorrow(?: (?:morning|night|evening))?|later|after work|(?:this|next) (?:weekend|week|evening|afternoon)|(?:on )?(?:mon|tues|wednes|thurs|fri|satur|sun)day)\b/;
const HOUR =
  /\b(?:at|around) (?:\d{1,2}(?::\d\d)? ?(?:am|pm)?|noon|five|six|seven|eight|nine)\b|\b\d{1,2}(?::\d\d)? ?[ap]m\b/;

const activityIn = (plain: string): string | undefined =>
  ACTIVITIES.find(([words]) => words.test(plain))?.[1];

function whenIn(plain: string): string | undefined {
  const day = DAY.exec(plain)?.[0].replace(/\w+day/, capitalised);
  return [day, HOUR.exec(plain)?.[0].trim()].filter(Boolean).join(' ') || undefined;
}

/** "Coffee tomorrow?" invites as much as a whole sentence does. */
const invites = ({ plain, asks }: Pick<Sentence, 'plain' | 'asks'>): boolean =>
  INVITES.test(plain) || (asks && ACTIVITIES.some(([words]) => plain.search(words) === 0));

const isPlanning = ({ before }: Scene): boolean =>
  before
    .slice(-2)
    .some((text) => invites({ plain: plainOf(text), asks: text.includes('?') }) || /\bfree\b/.test(text));

function invitation(sentence: Sentence, { me, busy }: Scene) {
  const { plain } = sentence;
  if (!invites(sentence)) return null;
  const [plan, when] = [activityIn(plain), whenIn(plain)];
  const isAbout = (things: string[]) => things.some((thing) => plain.includes(thing.replace(/(ies|s)$/, '')));
  const cues = {
    disliked: isAbout(me.dislikes) || (plan === 'a drink' && isPupil(me)),
    tiedUp: busy && /\bnow\b/.test(plain),
    liked: isAbout(me.likes),
    undated: !when && !/\bnow\b/.test(plain),
  };
  return { cue: Object.entries(cues).find(([, holds]) => holds)?.[0], slots: { plan, when } };
}

export const PLANS: Topic[] = [
  {
    hears: (sentence, scene) => {
      const when = whenIn(sentence.plain);
      return when &&
        sentence.plain.split(' ').length <= 6 &&
        !activityIn(sentence.plain) &&
        isPlanning(scene) &&
        !/see you|free/.test(sentence.plain)
        ? { slots: { when } }
        : null;
    },
    react: 'like',
    lines: {
      sour: ['The hour isn’t the problem.'],
      dry: ['{when}. I’ll be the one on time.'],
      formal: ['{when} suits me perfectly. It is in the diary.'],
      any: ['{when} works. See you then!', '{when} it is. Don’t be late!'],
    },
  },
  {
    hears: ({ plain }, scene) =>
      isPlanning(scene) &&
      /^(?:(?:ok|okay|great|perfect|cool|deal|yay|sounds \w+|works for me) ?)+$/.test(plain),
    react: 'like',
    lines: { sour: ['Good.'], any: ['It’s a plan, then.', 'Can’t wait!', 'Text me when you set off.'] },
  },
  {
    hears: invitation,
    tone: 'kind',
    bond: 1,
    react: 'like',
    emoji: ['🙌', '😄'],
    lines: {
      sour: ['I don’t think so.', 'I’m busy. Indefinitely.', 'After everything? No.'],
      youngStranger: [
        'I don’t think so, sorry. You’d have to ask my parents.',
        'No thanks. I’ve got homework.',
      ],
      disliked: [
        'You know that’s my idea of a nightmare. | Could I tempt you with {like} instead?',
        'Anything but that, please.',
      ],
      tiedUp: [
        'Can’t right now, I’m {doing}. | After five?',
        'I’m stuck {where} till five. Hold that thought!',
      ],
      liked: ['You know me far too well. Yes!', '{plan}? As if I could ever say no to that.'],
      undated: [
        '{plan}? Count me in. | When were you thinking?',
        'I’d like that. What time?',
        'Go on, then. Name the day.',
      ],
      warm: [
        '{plan} {when}? YES. | I’m already looking forward to it!',
        'Oh, I’d love to! {when} is perfect.',
      ],
      dry: ['{plan} {when}. Fine by me. | You’re paying.', '{when}, then. I’ll try to contain myself.'],
      teasing: ['Let me check my packed calendar. | {when} is miraculously free.'],
      formal: ['{plan} {when} would be delightful. Thank you for thinking of me.'],
      slang: ['{plan} {when}? I’m down.'],
      any: ['Yes, let’s! {when} is good for me.', 'I’m in. Save me a seat.', 'Lovely idea, I’ll be there.'],
    },
    thoughts: { sour: ['The nerve.'], any: ['Something to look forward to.', 'We don’t do this enough.'] },
  },
  {
    hears: ({ plain, asks }, scene) =>
      asks &&
      isPlanning(scene) &&
      /^(?:ok |so |great )?(?:what time|when|where)\b(?! are you)/.test(plain) && {
        cue: plain.includes('where') && 'place',
      },
    lines: {
      place: [
        'Meet outside the Corner Cafe and take it from there?',
        'By the pier, at the end with the benches.',
      ],
      any: ['Say seven? That gives me time to get ready.', 'Any time after six suits me.'],
    },
  },
  {
    hears: ({ plain, asks }) =>
      asks &&
      (/\b(?:you free|any plans|your plans)\b/.test(plain) ||
        (DAY.test(plain) && /\byou (?:doing|up to|busy|around)\b/.test(plain))) && {
        slots: { when: whenIn(plain) },
      },
    lines: {
      sour: ['Not for you.', 'That depends entirely on who is asking.'],
      dry: ['{when}? Nothing I can’t get out of. Why?'],
      teasing: ['That depends. Is it fun, or is it carrying furniture?'],
      formal: ['I have nothing in the diary {when}. Did you have something in mind?'],
      any: [
        'I was only going to be {pastime}. Got a better offer?',
        'Wide open {when}. What are you thinking?',
      ],
    },
  },
  {
    hears: /\b(?:on my way|omw|running late|be late|be there in|be home (?:soon|late))\b/,
    react: 'like',
    lines: {
      dry: ['Understood. I had allowed for it.'],
      any: ['No rush, I’m not going anywhere.', 'Thanks for the warning! Don’t run.'],
    },
  },
  {
    hears: /\b(?:lend|borrow|owe|money|cash|bucks)\b/,
    lines: {
      young: ['I have about four coins and a bus pass.'],
      sour: ['Not a penny.'],
      teasing: ['Funny, I was about to ask you for some.'],
      any: [
        'Let’s talk money face to face. How much is it?',
        'If it’s a small sum, fine. If it’s a big one, sit me down first.',
      ],
    },
  },
  {
    hears: /\b(?:recommend|recommendations?|suggestions?|any ideas|what should we|any good \w+)\b/,
    lines: {
      any: [
        'I always steer people toward {like}, so be warned. | What are you in the mood for?',
        'Give me till tonight and I’ll have a list for you.',
      ],
    },
  },
  {
    hears: /\b(?:call|ring|phone) (?:me|you)\b/,
    lines: {
      busy: ['Can’t talk out loud, I’m {doing}. Texting I can get away with.'],
      any: [
        'Let’s talk properly later. Give me the short version here?',
        'Later, promise. Is everything all right?',
      ],
    },
  },
  {
    hears: ({ written, plain }) => {
      const asked = REQUEST.exec(written)?.[1] ?? ORDER.exec(written)?.[0];
      const unnamed = /\b(?:a favou?r|(?:your|some) help|help me$)/.test(plain);
      const favour = saidBack(asked).replace(/ please$/i, '');
      return (unnamed || Boolean(asked)) && { cue: unnamed && 'unnamed', slots: { favour } };
    },
    lines: {
      sour: ['Ask somebody who owes you a favour.', 'No.'],
      unnamed: ['Of course. What do you need?', 'Probably yes, but tell me what it is first.'],
      dry: ['I can {favour}. Try to look surprised.', 'Consider it done.'],
      teasing: ['I suppose I could {favour}. | You’ll owe me, naturally.'],
      formal: ['Certainly. I shall see to it.'],
      slang: ['Ugh, fine. | Later tho.'],
      any: ['Sure, I can {favour}.', 'Leave it with me.', 'Yes, as soon as I’m done {doing}.'],
    },
  },
];
