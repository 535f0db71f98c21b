/*
 * Holds the everyday exchanges: greetings, how and what somebody is doing, work, food, weather,
 * good nights and goodbyes. Each topic tests the incoming sentence by a pattern or a function, and
 * a function may add a cue or slots to steer the choice of lines. Most tests read the plain text,
 * in which "how's" is "hows"; THEIR_DOING reads the written one, as it repeats the other's words.
 * HOW_ARE_YOU and WHAT_DOING also serve the Zoi's own questions, which borrow their lines when a
 * question is handed back.
 */
import { pattern, wholeWords } from '../../../../src/chatkit/pattern';
import type { Topic } from '../topic';
import { GREETING, plainOf, saidBack } from '../words';

/**
 * GREETING is used as it comes, with no cue or slots added here. Names in braces such as {you},
 * {doing} and {daypart} must therefore be filled from outside this topic.
 */
export const HELLO: Topic = {
  hears: GREETING,
  opens: true,
  emoji: ['👋', '😊'],
  lines: {
    sour: ['Oh. You.', 'What is it, {you}?', 'Yes?', 'I wondered when you would turn up.'],
    player: [
      'Oh! The voice in my head has a phone number now. Hello, {you}.',
      'Hi, {you}. I had a feeling you were about.',
      'There you are. Was all this {doing} your idea?',
    ],
    greeted: ['Hello again.', 'Still here!', 'Yes, hello, we did that part.', 'Hi twice, then.'],
    warm: ['{you}! There you are!', 'Hello, you! Perfect timing.', 'Oh good, it’s you!'],
    dry: ['{you}. Hello.', 'Ah, a sign of life.', 'Hello. You have my attention.'],
    teasing: ['Well, look who remembered I exist.', 'Ah, my favourite distraction.'],
    formal: ['Good {daypart}, {you}. How nice to hear from you.', 'Hello, {you}. What a pleasant surprise.'],
    slang: ['Yo.', 'Heyyy.', 'Oh hey {you}.'],
    any: ['Hi, {you}!', 'Oh, hello!', 'Hey, good to hear from you.'],
  },
  thoughts: {
    sour: ['{you} wants something. {you} always wants something.'],
    any: ['Nice to see that name light up.', 'I was about due an interruption.'],
  },
};

/**
 * The patterns are spelt without apostrophes, as in "hows" and "youre", to fit the plain text. The
 * third is tied to both ends, so "are you good" asks after the Zoi but "are you good at chess"
 * does not. "How are you" at the start is heard whatever follows. The lines also answer "and you?"
 * after a question about the day or about sleep, and when no question of the Zoi's is open, so
 * they should make sense as a reply to each of these.
 */
export const HOW_ARE_YOU: Topic = {
  hears: wholeWords([
    /how(?:re| are| have|ve)? you(?: been| doing| feeling| today|$)|^how are you/,
    /how(?:s| is| was| are) (?:it going|life|things|everything|your (?:day|morning|evening|night|week))/,
    /^(?:are )?you (?:doing |feeling )?(?:ok|okay|alright|good|well|happy|sad|tired|bored)(?: tho| though| today)?$/,
    /hope youre (?:doing )?(?:well|ok|okay)|did you sleep|about your day/,
  ]),
  opens: true,
  emoji: ['😊'],
  lines: {
    sour: [
      'I was fine a minute ago.',
      'Well enough, no thanks to you.',
      'Do you really want to know?',
      'Much as you left me.',
    ],
    down: [
      'A bit low today, truth be told. | It helps that you asked.',
      'I’ve had better days. I’m {doing} and trying not to dwell.',
      'Not my best. It’ll pass.',
      'Up and down. Mostly down, so far.',
    ],
    tired: [
      'Running on fumes. | I could fall asleep {doing}.',
      'So tired I just read your text three times.',
      'Awake, technically.',
      'I’d tell you, but I’d nod off halfway.',
    ],
    cross: [
      'Wound a bit tight today. Not your fault.',
      'One small thing away from screaming into a cushion.',
      'Better in a minute. I’m counting to ten.',
      'Ask me again when I’m done {doing}.',
    ],
    bored: [
      'Bored out of my mind. | Please have news.',
      'So bored that your text is the highlight so far.',
      'I’ve counted the ceiling tiles. Twice.',
      'Wide awake, with nothing to show for it.',
    ],
    warm: [
      'Really good! I’m {doing} and for once everything’s going right.',
      'All the better for hearing from you!',
      'Wonderful! Somebody got me started on {like} earlier and I’m still buzzing.',
    ],
    dry: ['Upright and {doing}. I’ll take it.', 'Fine. Zero {dislike} so far today, so that’s a win.'],
    teasing: [
      'Magnificent, obviously. | Nobody has noticed, but magnificent.',
      'Thriving, against all advice.',
    ],
    formal: [
      'Very well, thank you for asking. I am {doing} at present.',
      'Quite content, all things considered.',
    ],
    slang: ['All good. Just {doing}.', 'Eh. Surviving.'],
    any: [
      'Pretty good, thanks. I’m {doing}.',
      'Not bad at all!',
      'Mustn’t grumble. It’s been a decent {daypart}.',
    ],
  },
  thoughts: { any: ['{you} always asks. I like that.', 'Nobody else has asked me that today.'] },
};

/**
 * "Whats up" and "you busy" must be the whole text, apart from "are" before and "right now" after
 * the latter. That leaves "whats up with anna" and "you busy tomorrow" to other topics. "What are
 * you doing" is heard anywhere in the text, even with a day after it, so it overlaps with the
 * question about free time among the plans.
 */
export const WHAT_DOING: Topic = {
  hears:
    /\bwhat(?:re| are| have)? you (?:been )?(?:doing|up to)|^(?:whats|what is) (?:up|going on)$|^(?:sup|wassup)$|^(?:are )?you (?:busy|there|awake|up)(?: right now)?$/,
  opens: true,
  lines: {
    sour: ['{doing}, not that it concerns you.', 'I’m busy.', 'Minding my own business. Try it.'],
    warm: [
      'I’m {where}, {doing}! Always time for you, though.',
      '{doing}! And now texting you, which is better.',
    ],
    dry: ['{doing}. It’s as thrilling as it sounds.', 'Currently {doing}. Without witnesses.'],
    teasing: ['Officially, {doing}. | Unofficially, texting you.', '{doing}, and making it look easy.'],
    formal: ['I am {where}, {doing}. A little interruption is welcome.', 'Just now I am {doing}.'],
    slang: ['{doing} lol', 'Not much. {doing}, kinda.'],
    any: ['{doing}, mostly.', 'Right now? {doing}.', 'Daydreaming about {like}, if I’m truthful.'],
  },
};

/**
 * The lookbehind at the end checks what was just matched: "see you" is a goodbye, but "nice to see
 * you" is not. "Got to go" has to close the text, since "got to go shopping" tells of a chore, and
 * "have a nice evening" has to open it.
 */
const BYE =
  /\b(?:bye+|goodbye|see you|cya|ttyl|brb|talk (?:to you )?(?:later|soon|tomorrow)|(?:got|have|need) to (?:go|run)$|gtg|take care|^have an? (?:good|nice|great|lovely) \w+)\b(?<!to see you)/;
const UNDER_WAY =
  /(?:^(?:just )?|\b(?:i'?m|i am) (?:just |still )?)((?!\w*thing|amazing|interesting|boring|feeling|going to|getting|being|coming|leaving|joking|kidding)\w{2,}ing\b.*)/i;
/**
 * Broad on purpose of use: it is tried on questions alone, because a statement that merely
 * mentions dinner asks for no answer about food.
 */
const FOOD = /\b(?:dinner|lunch|breakfast|supper|eat|eaten|eating|cook|cooking|hungry|starving)\b/;
/**
 * The lookahead scans the whole text for "he" or "she", so "how is she at work" is not taken as a
 * question about the Zoi's job. "What do you do" must end there or go on with work or a living;
 * "what do you do for fun" is left out.
 */
const WORK = pattern()`^${[
  /(?!.*\b(?:he|she)\b).*\b(?:your|hows|how (?:is|was|did)|at|have a) (?:work|job|shift|school|class|homework|business)\b/,
  /what do you do(?: for (?:work|a living))?$/,
]}`;

/** The other tells what they are in the middle of. */
export const THEIR_DOING: Topic = {
  hears(sentence) {
    const activity = UNDER_WAY.exec(sentence.written.replace(/’/g, "'"))?.[1];
    // "Cooking tonight?" matches the pattern too, but as a question it does not tell what the
    // other is doing.
    if (!activity || sentence.asks) return null;
    // The activity goes through saidBack before it is quoted, since the lines repeat it from the
    // Zoi's side.
    return { slots: { activity: saidBack(activity) } };
  },
  lines: {
    sour: ['Then don’t let me interrupt.'],
    dry: ['{activity}, and yet texting me. Impressive focus.'],
    formal: ['{activity}? Then I must not keep you long. Is it going well?'],
    any: [
      'Ooh, {activity}. How’s that going?',
      'Don’t let me distract you from {activity}. | Well, maybe a little.',
      '{activity}? That beats my {daypart} so far.',
    ],
  },
};

/**
 * HELLO and THEIR_DOING are exported on their own and are not part of this list, so adding a topic
 * here does not affect them.
 */
export const SMALL_TALK: Topic[] = [
  HOW_ARE_YOU,
  WHAT_DOING,
  {
    // The name goes through plainOf to have the same form as the text it is sought in. It must be
    // the sender's own name and stand right after the opening: with a sender called Anna, "its
    // anna" is an introduction and "its raining" is not.
    hears: ({ plain }, { themName }) =>
      /\bto meet you\b/.test(plain) || new RegExp(`^(?:this is|its|im) ${plainOf(themName)}\\b`).test(plain),
    opens: true,
    lines: {
      close: ['I know who you are, you fool. You’re in my favourites.', 'Very formal. Shall we shake hands?'],
      any: ['{you}, of course! I’m glad you texted.', 'Likewise! It’s about time we talked properly.'],
    },
  },
  {
    hears: /\bwhere(?:re| are)? you\b(?! from| work| live)|\bare you (?:still |already )?(?:home|at)\b/,
    lines: {
      sour: ['Somewhere you aren’t.', 'Why, so you can avoid it?', '{where}. Don’t come.'],
      dry: ['{where}. Where else.', '{where}, {doing}. I’m not hard to find.'],
      teasing: ['{where}. Why, are you sending a search party?'],
      formal: ['You would find me {where}, {doing}.'],
      any: [
        '{where}, {doing}.',
        'I’m {where}. Come by if you’re near!',
        'Still {where}. Haven’t moved an inch.',
      ],
    },
  },
  {
    hears:
      /\b(?:when|what time)\b.*\b(?:home|back|done|finish|finished|off work)\b|\byou coming (?:home|back)\b/,
    lines: {
      home: ['I’m home already.', 'Already back, and {doing}.'],
      busy: ['I’m done at five, so not long after.', 'Half five, if nothing catches fire.'],
      any: ['Before dinner, I should think.', 'Soon. Let me finish {doing} first.'],
    },
  },
  {
    // WORK also matches "im at work", which tells about the other's day, so the sentence has to be
    // a question.
    hears: ({ plain, asks }) => asks && WORK.test(plain),
    opens: true,
    lines: {
      young: [
        'School is school. | I’d rather be thinking about {like}.',
        'It’s fine. Homework’s mostly done. Mostly.',
      ],
      jobless: [
        'I’ve no job to speak of, and less time than ever for {pastime}.',
        'My days are my own. I fill them with {like}.',
      ],
      warm: ['It’s a lot, but I love it! I could spend all day {work}, and I do.'],
      dry: ['The usual. A lot of {work}, very little applause.'],
      teasing: ['They’d be lost without me. Best {job} in town, ask anyone.'],
      formal: ['Steady, thank you. My days are chiefly spent {work}.'],
      slang: ['It’s work. Mostly {work} and watching the clock.'],
      any: [
        'Most of my day goes on {work}. I do like it, on the whole.',
        'Being the town’s favourite {job} has its moments.',
      ],
    },
  },
  {
    // Questions and statements are held to different standards. In a question any food word will
    // do, and "have you eaten" or "did you cook" gets the cue "fed", while "what should i cook"
    // has none and draws on the general lines. In a statement only hunger counts: "im starving" is
    // heard, "dinner was nice" is not.
    hears: ({ plain, asks }) =>
      asks
        ? FOOD.test(plain) && { cue: /^(?:have|did) you/.test(plain) && 'fed' }
        : /\b(?:hungry|starving)\b/.test(plain) && { cue: 'hungry' },
    emoji: ['😋'],
    lines: {
      hungry: [
        'Then eat something! A real something, on a plate.',
        'Go and get food. You get dramatic when you’re hungry.',
      ],
      fed: ['A sandwich, standing up. It counts.', 'Yes, don’t fuss. I could always eat again, though.'],
      dry: ['There is always soup.', 'Food is under control. Don’t ask how.'],
      slang: ['Pizza. The answer is always pizza.'],
      any: [
        'Well, now I’m hungry. I’m thinking noodles.',
        'All I can think about is something warm from the bakery.',
      ],
    },
  },
  {
    hears:
      /\b(?:weather|raining|rainy|snowing|sunny|freezing|umbrella|(?<!^have a )(?:cold|hot|nice|lovely) (?:out|outside|today|day))\b/,
    opens: true,
    lines: {
      wet: [
        'It’s really coming down. I’m staying in as long as I can.',
        'Take an umbrella, and don’t lose this one.',
      ],
      dry: ['The sky is doing its job. I’m content.'],
      any: [
        'It looks fine from here. Good day for {pastime}.',
        'I keep looking out of the window and wanting to be at the pier.',
      ],
    },
  },
  {
    hears: /\b(?:good ?night|night night|sweet dreams|sleep well|(?:going|off) to (?:bed|sleep))\b|^night$/,
    emoji: ['🌙', '😴'],
    lines: {
      daytime: [
        'At this hour? Enjoy the nap.',
        'It’s {time}! But sleep well.',
        'Close the curtains, then. The sun is out.',
        'I envy you. Sweet dreams.',
      ],
      partner: ['Night, love. Leave me some blanket.', 'Sleep well. I’ll be quiet coming in.'],
      formal: ['Good night, {you}. Rest well.'],
      slang: ['Nighttt.'],
      any: ['Sleep well, {you}.', 'Night! Phone down, eyes shut.', 'Sweet dreams. Talk tomorrow.'],
    },
  },
  {
    // "See you at seven" or "see you there" points to an agreed meeting, so the cue "meeting"
    // keeps the Zoi from answering as if the two were merely parting. A plain "see you" leaves the
    // cue false. Questions are shut out because "when can i see you" contains the same words.
    hears: ({ plain, asks }) =>
      !asks && BYE.test(plain) && { cue: /see you (?:then|there|at|tonight|on)/.test(plain) && 'meeting' },
    emoji: ['👋'],
    react: 'like',
    lines: {
      sour: ['Goodbye.', 'Don’t let me keep you.'],
      meeting: ['See you then!', 'Looking forward to it.', 'It’s a plan.'],
      warm: ['Bye for now! This made my {daypart}.', 'Off you go! Text me later.'],
      dry: ['Right. Back to {doing}.', 'Go on, then. Mind how you go.'],
      teasing: ['Fine, abandon me. I’ll cope somehow.'],
      formal: ['Until next time, {you}. Do take care.'],
      slang: ['Laterrr.', 'K bye.'],
      any: ['See you, {you}!', 'Talk soon.', 'Take care of yourself.'],
    },
  },
];
