/*
 * Recognises insults, affection, bad and good news, apologies and compliments, and supplies the
 * replies. Its patterns are put together from shared openings, then wrapped in tests that take raw
 * text and call plainOf themselves. Topics pass those tests sentence.written, because a laugh in
 * capitals or emoji is looked for in the raw text and turns an insult into ribbing. The tests for
 * cruelty and threats also serve fallings-out.ts, where they lead to a block. Nothing is kept
 * between texts: what was said earlier comes in through the scene.
 */
import { pattern, wholeWords } from '../../../../src/chatkit/pattern';
import { callsOff } from '../invitations';
import type { Scene } from '../scene';
import type { Topic } from '../topic';
import { echoOf, plainOf } from '../words';
import { ASKS_OUT, PROPOSES } from './crossroads';

/**
 * Any number of these words, or none, each with its own trailing space, so the next word follows
 * directly in a pattern. In “youre being so rude” it takes up “being so ”.
 */
const VERY = /(?:(?:so|such|an?|the|my|really|very|being|just|pretty|kinda|a bit|too|absolutely|always) )*/;
/**
 * A bare “you” or “your” counts only at the start, which covers “you suck” and “your the best”.
 * “Youre”, “you look” and “you were” count anywhere.
 */
const YOU_ARE = /(?:\b(?:youre|you look|you were)|^your?)/;
/**
 * The start of the text will do in place of a subject, so “so tired” is heard like “im so tired”.
 * “He is tired” is not, as it is about somebody else. The trailing space is part of the group,
 * because the start of a text has none.
 */
const I_AM = /(?:^|\b(?:im|i feel|feeling|ive been|i was|it was|its been) )/;

/**
 * The first pattern needs YOU_ARE before the rude word, so “youre so boring” is an insult and
 * “this film is boring” is not. The second holds phrases that are rude by themselves, and single
 * words that count only when they are the whole text.
 */
const INSULTS = [
  pattern()`${YOU_ARE} ${VERY}(?:stupid|dumb|idiot|ugly|boring|annoying|useless|awful|terrible|worst|loser|jerk|pathetic|selfish|liar|rude|suck|stink)\b`,
  /\b(?:hate you|shut up|go away|leave me alone|(?:screw|fuck) (?:you|off)|dont (?:like|love) you|nobody likes you)\b|^(?:idiot|loser|jerk|moron)$/,
];

/**
 * Kept apart from INSULTS because these words have heavier consequences: the topic built on them
 * costs more bond and carries a block. Adding a mild phrase here would end a friendship over it.
 */
const CRUEL =
  /\b(?:worthless|nobody will ever love you|wish you were (?:dead|never born)|you disgust me|everyone hates you)\b/;
/**
 * “Going to” needs “im” before it or the start of the text. That way “is he going to hurt you” is
 * heard as concern and not as a threat.
 */
const THREAT = /\b(?:ill|i will|(?:im |^)going to) (?:kill|hurt|ruin|destroy) you\b|\bwatch your back\b/;

/**
 * Ignores case because it is run on the raw text, where “LOL” still has its capitals.
 */
const LAUGH = /\b(?:(?:ha){2,}|lo+l|lmf?a+o+|jk)\b|😂|🤣/i;

/**
 * Four ways to have a bad time: a day that was awful, a feeling of one’s own, a “not good” or “bad
 * day” phrase, and a mishap. The lookbehind before “mad at me” keeps out the worried question “are
 * you mad at me”, while “hes mad at me” still counts.
 */
const BAD_NEWS = pattern()`${[
  pattern()`\b(?:day|week|night|morning|mine) (?:was|is|has been) ${VERY}(?:bad|rough|awful|terrible|horrible|long)\b`,
  pattern()`${I_AM}${VERY}(?:sad|down|upset|stressed|anxious|worried|nervous|scared|lonely|depressed|miserable|awful|terrible|angry|overwhelmed|bad|rough)\b`,
  /\b(?:not (?:so |too |very |feeling |doing )*(?:good|great|well|ok|okay)|(?:bad|rough|awful|terrible|horrible|worst|long) (?:day|week|news|night|morning))\b/,
  /\b(?:got fired|let me go|lost my|broke up|(?:broke|hurt) my|dumped|failed|crying|bleeding|yelled at|had a fight|had an argument|accident|stolen|ruined|broke down|(?:is|hes|shes) sick|(?:hes|shes|has) got a (?:fever|cold)|dont know what to do|hates me|(?<!\byou )(?:mad|angry|upset) (?:at|with) me|wont (?:talk|speak) to me|(?:messed|screwed) up|in trouble)\b/,
]}`;

/**
 * “So proud of you” and “so happy for you” are turned away, as they praise the reader and bring no
 * news. The first of them is picked up by the compliments entry at the end of FEELINGS.
 */
const GOOD_NEWS =
  /\b(?:(?:good|great|big) news|got (?:the|a|a new) (?:job|raise|promotion)|promoted|i (?:just |finally )?(?:won|passed|finished|did it|sold)|(?:im|were) (?:getting married|engaged|pregnant|having a baby)|so (?:happy|excited|proud)(?! of you| for you)|(?:best|great|amazing) day)\b/;

/**
 * Takes raw text and makes it plain itself, so callers must not pass in half-prepared words of
 * their own.
 */
const isBadNews = (text: string): boolean => BAD_NEWS.test(plainOf(text));
/**
 * Tells whether the text just before this one was bad news. Only that one is looked at, so the
 * effect ends as soon as something else is said.
 */
export const isConsoling = ({ before }: Scene): boolean => isBadNews(before.at(-1) ?? '');
/**
 * Does not rule out isBadNews: “i passed but im sad” satisfies both. The bad news entry stands
 * higher in FEELINGS, so moving the two would change which side of such a sentence gets answered.
 */
export const isGoodNews = (text: string): boolean => GOOD_NEWS.test(plainOf(text));
/**
 * Rudeness before any allowance for joking. isInsult and RIBBING split its matches between them
 * according to LAUGH, so each rude sentence belongs to exactly one of the two.
 */
const isRude = (text: string): boolean => INSULTS.some((insult) => insult.test(plainOf(text)));
/**
 * “Youre an idiot” is an insult, while “youre an idiot lol” is not and goes to RIBBING. The laugh
 * is sought in the text as written, since an emoji may not survive being made plain.
 */
export const isInsult = (text: string): boolean => isRude(text) && !LAUGH.test(text);
/**
 * Unlike an insult or a threat, this is not excused by a laugh: “youre worthless lol” still counts
 * as cruel.
 */
export const isCruel = (text: string): boolean => CRUEL.test(plainOf(text));
/**
 * “Ill kill you” counts, “ill kill you 😂” does not. The second is no ribbing either, as a threat
 * is not among INSULTS.
 */
export const isThreat = (text: string): boolean => THREAT.test(plainOf(text)) && !LAUGH.test(text);

/** Rude words with a laugh beside them. */
export const RIBBING: Topic = {
  // The laugh has to be in the sentence that is rude. There is no loss of bond here, which is the
  // whole difference it makes to be joking.
  hears: ({ written }) => isRude(written) && LAUGH.test(written),
  emoji: ['😇'],
  react: 'haha',
  lines: {
    sour: ['Very funny.'],
    formal: ['I shall take that as a compliment.'],
    any: ['And yet you keep texting me.', 'You’d be lost without me.', 'Rude. | Accurate, but rude.'],
  },
};

/** First of all topics, so that no kind word beside it is answered as if nothing had happened. */
export const INSULT: Topic = {
  // Costs 2 of the bond, against 3 for CRUELTY, and sets no block. The hurt lines speak of a
  // second time, so they suit only somebody who has been insulted before.
  hears: ({ written }) => isInsult(written),
  tone: 'hostile',
  bond: -2,
  react: 'dislike',
  feel: 'Hurt by how they spoke to me',
  lines: {
    hurt: [
      'That’s twice now. Stop it.',
      'I’m putting my phone down until you can be civil.',
      'Enough, {you}.',
    ],
    warm: ['Ouch. That really stung, {you}.', 'Hey. Where did that come from? That’s not like you.'],
    dry: ['Noted. I’ll assume that’s hunger talking.', 'Charming. Want to try that again?'],
    teasing: ['Wow. And I was about to say something nice.'],
    formal: ['That was unkind, and I do not think I deserved it.', 'I beg your pardon?'],
    slang: ['Wow ok. Rude.'],
    any: ['What did I do?', 'That hurt, actually.'],
  },
  thoughts: {
    any: ['That landed harder than I’ll let on.', 'Something must be wrong. {you} doesn’t talk like this.'],
  },
};

/**
 * One sentence can fit several entries, so their order matters: “i lost my keys and im so tired”
 * fits both the tired entry and the bad news below it. The flirting entry takes in PROPOSES and
 * ASKS_OUT as well. Its minor and kin lines all turn the texter down, and so must any line added
 * under those keys. Its lookbehinds let “can i bring a date” pass as ordinary talk. The tired
 * entry gives way when “cancel” follows, so that the cancelling can be answered instead.
 */
export const FEELINGS: Topic[] = [
  {
    hears: /\b(?:sex|sexy|naked|nudes?|horny|hook ?up|sleep with)\b/,
    tone: 'pushy',
    lines: {
      partner: ['Not over text, you menace.', 'Behave. Somebody could read this over my shoulder.'],
      any: ['No. Don’t send me things like that.', 'I’m not having this conversation.', 'Absolutely not.'],
    },
  },
  {
    hears: wholeWords([
      /kiss|kisses|cuddle|in love with you|crush on you|feelings for you|are you single|you(?:re| look) (?:so )?hot/,
      /(?<!\b(?:bring|got) )a date|(?<!\b(?:is|was|whens|for) )date night/,
      PROPOSES,
      ASKS_OUT,
    ]),
    tone: 'flirty',
    lines: {
      minor: ['No. That’s not okay to send.', 'That’s weird. Please stop.', 'No. Talk about something else.'],
      kin: [
        'I think that was meant for somebody else.',
        'Wrong chat. We’re family, {you}.',
        'I shall forget I read that.',
      ],
      partner: [
        'You’re making me grin at my phone in public.',
        'Yes to that. Tonight, when I’ve got you to myself.',
        'All this time and you still make me lose my place.',
      ],
      sour: ['You cannot be serious.', 'Not if you were the last person in town.'],
      stranger: [
        'Steady on. We’ve barely said hello.',
        'I don’t even know how you take your coffee.',
        'Ha! No. | Ask me how my day was instead.',
      ],
      noRomance: [
        'Ha! I’m flattered, but no.',
        'I’m fond of you, {you}, but not like that.',
        'Friends. Good ones. Let’s keep it that way.',
      ],
      any: [
        'Oh! I wasn’t expecting that. | I don’t mind it, though.',
        'You’ve made me blush. Say it to my face sometime.',
      ],
    },
    thoughts: {
      partner: ['Still gets me, every time.'],
      minor: ['I didn’t like that.'],
      any: ['Well. Where did that come from?'],
    },
  },
  {
    hears:
      /\b(?:i|im) (?:\w+ )*(?:like|love|fancy|into|crush on|in love with) (?:someone|somebody|a (?:guy|girl|boy))\b/,
    lines: {
      sour: ['Then tell them, not me.'],
      partner: ['Somebody I know? | Somebody I am?', 'I do hope this is about me.'],
      any: ['Who?! | Start at the beginning.', 'I need a name. Initials will do.', 'Ooh. Do they know?'],
    },
  },
  {
    hears: /\b(?:love|adore) you\b|^(?:i like|i care about) you\b/,
    tone: 'kind',
    bond: 1,
    react: 'love',
    emoji: ['❤️', '🥰'],
    lines: {
      sour: [
        'You have a strange way of showing it.',
        'Words are cheap, {you}.',
        'Save it.',
        'I wish that were all it took.',
      ],
      partner: [
        'I love you too. Even when you steal the blanket.',
        'Love you. More than {like}, and that’s saying something.',
        'I know. Same. Always.',
        'Say that again when I get home.',
      ],
      youngKin: [
        'Ugh. Love you too. | Don’t screenshot that.',
        'Ok ok, love you, stop being weird.',
        'Same. Don’t tell anyone.',
      ],
      minor: ['That’s a bit much.', 'That’s kind of a strange thing to text me.'],
      kin: [
        'And I love you, {you}. Always have.',
        'Love you too. What brought that on?',
        'You’ll set me off. Love you back.',
        'That’s going on the fridge. I love you too.',
      ],
      close: [
        'Love you too, you big softie.',
        'Right back at you. You’ll never get rid of me.',
        'Stop, I’ll cry, and I’m {where}.',
        'Same here, always. What did I do to deserve that?',
      ],
      any: [
        'Oh! That’s sweet of you. I’m glad we know each other.',
        'Well, that caught me off guard. You’re all right yourself.',
        'Steady on! I like you too.',
      ],
    },
    thoughts: {
      sour: ['What is {you} after?'],
      young: ['So embarrassing.'],
      any: ['I’m keeping that text.', 'I needed that today.'],
    },
  },
  {
    hears: /\b(?:miss|missed|missing|thinking (?:of|about)) you\b/,
    tone: 'kind',
    bond: 1,
    react: 'love',
    emoji: ['🥺', '💛'],
    lines: {
      sour: ['I can’t say I’ve noticed your absence.', 'Do you, now.'],
      stranger: [
        'Already? We hardly know each other.',
        'That’s sweet, for somebody I’ve only just met.',
        'You do know we’ve only just met?',
      ],
      housemate: [
        'We live in the same house. | But yes, me too.',
        'You saw me this morning! Still, that’s nice to read.',
      ],
      formal: ['And you are often in my thoughts. Do come and see me soon.'],
      any: [
        'Miss you too! Let’s fix that this week.',
        'Funny, you were on my mind a minute ago.',
        'Then come and find me. I’m {where}.',
      ],
    },
    thoughts: { any: ['It’s good to be missed.'] },
  },
  {
    hears: /\b(?:died|passed away|funeral)\b/,
    tone: 'kind',
    lines: {
      any: [
        'Oh, {you}. I’m so sorry. | You don’t have to say anything. I’m here.',
        'That’s such a hard thing to carry. Would company help?',
      ],
    },
    thoughts: { any: ['There’s never a right thing to say.'] },
  },
  {
    hears:
      /\b(?:im|i feel|feeling) (?:so |really |a bit )?(?:sick|ill|unwell|hungover)\b|\b(?<!\b(?:he|she)s got an? )(?:headache|fever|the flu|a cold$)/,
    lines: {
      dry: ['Water, food, bed. In that order. | Tell me if it gets worse.'],
      any: [
        'Oh no, poor you. Get under a blanket. | Shall I bring soup?',
        'Rest. Whatever it is you think you must do today can wait.',
      ],
    },
  },
  {
    hears: pattern()`${I_AM}${VERY}(?:tired|exhausted|sleepy|knackered)\b(?!.* cancel)|\bcant sleep\b`,
    emoji: ['😴'],
    lines: {
      dry: ['There’s a known cure for that. It involves a pillow.'],
      slang: ['Same tho. Nap time.'],
      any: ['You do too much, you know. Sit down for ten minutes.', 'Early night for you, then. No arguing.'],
    },
  },
  {
    hears: pattern()`${I_AM}${VERY}bored\b`,
    lines: {
      any: [
        'Come and keep me company, I’m {where}.',
        'I recommend {like}. Works on me every time.',
        'Bored enough to hear about {like}? Careful, I’ll do it.',
      ],
    },
  },
  {
    hears: (sentence) =>
      isBadNews(sentence.written) &&
      !/^(?:is|are|am)\b/.test(sentence.plain) && {
        cue:
          /lost|fired|let me go|broke|hurt|fail|yell|fight|argu|stol|dump|ruin|accid|sick|hates|(?:at|with|to) me|up\b|trouble|about|because/.test(
            sentence.plain,
          ) && 'told',
      },
    bond: 1,
    lines: {
      sour: ['I’m sorry to hear it. I do mean that.', 'That’s unfortunate.'],
      told: [
        'Oh no. That’s rotten, {you}. | How are you holding up?',
        'You didn’t deserve that. Do you want advice or just sympathy?',
        'What a horrible thing to have happen. Can I do anything?',
      ],
      warm: [
        'Oh no, come here. | Tell me everything, I’m listening.',
        'I hate that you feel like that. What happened?',
      ],
      dry: ['Right. Sit down, eat something, then tell me what happened.'],
      teasing: ['Who do I have to fight? | Seriously though, what’s wrong?'],
      formal: ['How very hard for you. Would it help to tell me about it?'],
      slang: ['Oh no, that sucks. | Wanna talk about it?'],
      any: ['Oh, {you}. What’s going on?', 'That sounds heavy. I’ve got time if you want to talk.'],
    },
    thoughts: { any: ['{you} wouldn’t say it unless it was really bad.', 'I should check in again later.'] },
  },
  {
    hears: (sentence) =>
      isGoodNews(sentence.written) && {
        cue: /news$|^im so|\bday$/.test(sentence.plain) && 'untold',
        slots: { echo: echoOf(sentence) },
      },
    tone: 'kind',
    bond: 1,
    react: 'emph',
    emoji: ['🎉', '🥳'],
    lines: {
      sour: ['How nice for you.', 'Congratulations, I suppose.'],
      untold: ['Ooh, I could use something good. Tell me!', 'Well, don’t leave me hanging! What happened?'],
      warm: ['{echo}?! | I am SO happy for you! We’re celebrating.', 'YES! Oh, you deserve this!'],
      dry: [
        'Good. About time somebody noticed. | I’m proud of you.',
        'I’m not surprised. Pleased, but not surprised.',
      ],
      teasing: ['Look at you! Remember me when you’re famous.'],
      formal: ['What splendid news! My warmest congratulations.'],
      slang: ['No wayyy. That’s huge.'],
      any: ['That’s brilliant, congratulations!', 'Well done, {you}! How does it feel?'],
    },
    thoughts: { any: ['Good things should happen to {you} more often.'] },
  },
  {
    hears: callsOff,
    lines: {
      sour: ['I shall try to bear it.'],
      any: ['Ah, that’s a shame. Another day, then?', 'Don’t worry about it. You owe me one, that’s all.'],
    },
  },
  {
    hears:
      /\b(?:sorry(?! to hear| for your| about your| what)|apologi[sz]e|my (?:bad|fault)|forgive me|didnt mean)\b/,
    tone: 'kind',
    bond: 1,
    feel: 'Glad that we can be honest with each other',
    lines: {
      sour: ['An apology. That’s a start.', 'I’ll think about it.', 'It will take more than a text.'],
      hurt: [
        'Thank you. It did sting. | We’re all right, though.',
        'Apology accepted. Next time just tell me you’re having a bad day.',
      ],
      warm: ['Oh, hush. There’s nothing to forgive!'],
      dry: ['I’ll live.', 'Forgiven. I’d already forgotten to be annoyed.'],
      teasing: ['I accept apologies in the form of cake.'],
      formal: ['Please think no more of it.'],
      slang: ['Ur good, dw.'],
      any: ['It’s all right, really.', 'Don’t give it another thought.'],
    },
    thoughts: { any: ['It takes something to say sorry.'] },
  },
  {
    hears: /\bcongrat|^happy anniversary\b/,
    tone: 'kind',
    bond: 1,
    react: 'love',
    lines: {
      sour: ['Thank you, I suppose.'],
      any: ['Thank you! It still hasn’t sunk in.', 'Thank you, {you}. We’re celebrating, and I’m paying.'],
    },
  },
  {
    hears: pattern()`${YOU_ARE} ${VERY}(?:best|cute|amazing|awesome|great|wonderful|lovely|beautiful|gorgeous|handsome|pretty|funny|hilarious|smart|clever|kind|sweet|nice|brilliant|talented|cool|favourite|star|good (?:friend|at)|rock|legend|lifesaver|angel|genius|brave)\b|\b(?:proud of you|well done|good job|i (?:love|like) your|^your (?:\w+ ){1,2}(?:looks?|is|was|are) (?:so |really )?(?:great|good|amazing|lovely|beautiful))\b`,
    tone: 'kind',
    bond: 1,
    react: 'love',
    emoji: ['🥰', '☺️'],
    lines: {
      sour: ['Flattery won’t work. | Go on, though.', 'Hm. What do you want?'],
      youngStranger: ['Um. Okay.', 'That’s a bit random.'],
      warm: ['Stop it, I’m going red! | Well, keep going.', 'You’ve made my whole {daypart}!'],
      dry: ['Accurate. But thank you.', 'Careful, I might get used to that.'],
      teasing: ['Finally, somebody says it out loud.', 'Go on, then. What are you after?'],
      formal: ['How very kind. I shall be insufferable for the rest of the day.'],
      slang: ['I mean. Facts.'],
      any: [
        'Oh, thank you! I never know what to do with a compliment.',
        'That means a lot, coming from you.',
      ],
    },
    thoughts: { any: ['I’ll be living off that all week.', 'Act natural. Stop smiling.'] },
  },
];

/**
 * The lookbehind drops “good thanks” and “fine thanks”, which answer a question about how one is
 * and are heard in banter.ts. It also drops “no thanks”, which turns an offer down. The topic is
 * not part of FEELINGS, so it has to be placed among the topics on its own.
 */
export const THANKS: Topic = {
  hears: /\b(?:thanks|thank (?:you|u+)|cheers|appreciate)\b(?<!(?:good|fine|well|no) thanks)/,
  light: true,
  tone: 'kind',
  bond: 1,
  react: 'like',
  emoji: ['💛'],
  lines: {
    warm: ['For you? Any time!', 'That’s what I’m here for!'],
    dry: ['Don’t mention it. Really.', 'All part of the service.'],
    teasing: ['I’ll add it to your tab.'],
    formal: ['You are most welcome, {you}.'],
    slang: ['Np.', 'Gotchu.'],
    any: ['Any time.', 'You’d do the same for me.', 'Happy to!'],
  },
};
