/*
 * Catches sentences by their form rather than their subject, and supplies stock answers for them.
 * Each topic's `hears` turns a sentence into a cue and some slots; `say` in the speaker then uses
 * the cue to choose a pool of lines and the slots to fill them. The two tables of patterns give
 * the cue for questions and for remarks, and the first match wins. The list runs from narrow to
 * wide and ends in `REMARK`, which accepts whatever sentence it is given, so a topic placed after
 * it would have no effect in a first-match search. `REMARK` is also exported because `textsFor`
 * draws on its lines when the other answers are used up.
 */
import type { Topic } from '../topic';
import { echoOf, saidBack, sentenceOf, thingIn } from '../words';
import { isConsoling, isGoodNews } from './feelings';
import { SAYS_NO, SAYS_YES } from './own-questions';

/**
 * Order matters, since several patterns overlap and the first one that fits gives the cue. "have
 * you seen my keys" fits `lost`, `ever` and `chore`, and must meet `lost` first; "can i have a
 * biscuit" must meet `wanted` before the wider `allowed`. The patterns run on the plain form,
 * hence "wheres" without an apostrophe. The empty branch in `puzzled` takes a sentence with
 * nothing left in its plain form. "when should i come" is kept out of `advice` by the lookbehind
 * and so reaches `when`. A cue needs a key of the same name in the question topic's lines to have
 * any effect.
 */
const QUESTION_KINDS: [cue: string, RegExp][] = [
  ['puzzled', /^(?:what|huh|eh|sorry what|what do you mean|)$/],
  ['doubted', /^(?:really|seriously|(?:are )?you (?:sure|serious))$/],
  [
    'advice',
    /(?<!\bwhen )\b(?:should i(?! be\b)|think i should|what do i do|any advice|what would you do)\b/,
  ],
  ['wanted', /^(?:can|could|may) i (?:have|get)\b/],
  ['allowed', /^(?:can|could|may) i\b/],
  ['themselves', /\b(?:who am i|know me|my name|think of me)\b/],
  ['why', /^(?:but |and |so )?why\b/],
  ['when', /^(?:but |and |so )?whens?\b/],
  ['present', /^what (?:do|would) you (?:want|like) for\b/],
  ['faring', /^how(?:s| is| are| was| were) (?:the|your|life|things)\b/],
  ['lost', /^(?:wheres?|have you seen|did i leave)\b.*\bmy\b/],
  ['ever', /\b(?:you ever|(?<!who )did you (?:know|hear|see)|have you (?:heard|seen|been|tried|read))\b/],
  ['chore', /^(?:did|have) you\b/],
  ['aboutMe', /^(?:do|will|would|can|could|have) you\b/],
  ['yesNo', /^(?:do|does|did|is|are|am|was|were|will|would|can|could|have|has)\b/],
];

/**
 * The same first-match rule holds here, with `detail` last because it accepts a bare "that" or
 * "it" at the start. "thats mean" has to be caught by `stung` and "thats great" by `approval`
 * before that; likewise "you should rest" is `advised`, not `aboutMe`. `need` is answered with an
 * offer to pick something up, so "i need milk" fits, while "i need to go" and "i need you" are
 * held back by the lookahead.
 */
const REMARK_KINDS: [cue: string, RegExp][] = [
  [
    'stung',
    /^(?:ouch|rude|(?:wow )?that(?:s| is| was)? (?:so |really |a bit )?(?:mean|rude|harsh|cold|hurts?|not (?:nice|funny)))\b/,
  ],
  ['disbelief', /^(?:thats (?:not true|a lie)|i dont believe you|youre lying|prove it)$/],
  ['shrug', /^(?:whatever|i dont care|who cares|so what|it doesnt matter)\b/],
  [
    'order',
    /^(?:stop|dont|wait|come (?:on|home|here)|be (?:careful|good|nice)|look|listen|relax|calm down)\b/,
  ],
  ['begging', /^(?:pretty )?please$/],
  ['advised', /^you (?:should|could|can|must|need to|have to)\b/],
  ['aboutMe', /^you(?:re|ve|ll)?\b/],
  ['hope', /^(?:i hope|hopefully|i wish|good luck|fingers crossed)\b/],
  ['need', /^(?:i|we) (?:need(?! to| you)|are out of|ran out of)\b/],
  ['reluctant', /^i (?:really )?dont (?:want|feel like)\b/],
  ['opinion', /^(?:i think|i guess|maybe|i dont (?:think|know))\b/],
  [
    'approval',
    /^(?:thats|that is|that sounds|sounds|how) (?:so |really )?(?:cool|great|nice|lovely|fun|sweet|amazing|awesome|good)\b/,
  ],
  ['detail', /^(?:it|its|that|thats|he|hes|she|shes|they|theyre|because)\b/],
];

/** The last resort, with lines enough to outlast any history that a request holds. */
export const REMARK: Topic = {
  // Returns an object even when no cue is found, which counts as heard; the speaker then falls
  // back to the Zoi's voices and the `any` lines.
  hears(sentence, scene) {
    // The state of the talk outranks the form of the sentence: while the Zoi is consoling, even
    // "whatever" gets comfort instead of a shrug. `before` ends just ahead of the texts being
    // answered, so `cheering` follows up good news from the previous text, not from this one. A
    // scene cue with lines here, such as `sour`, still beats whatever is chosen, because `say`
    // looks through the scene's cues first.
    const cue =
      (isConsoling(scene) && 'consoling') ||
      (isGoodNews(scene.before.at(-1) ?? '') && 'cheering') ||
      REMARK_KINDS.find(([, form]) => form.test(sentence.plain))?.[0];
    // The order of the keys counts: `say` tries lines with {echo} before lines with {thing}, and
    // both before lines that would do for anything. A slot left empty rules out just the lines
    // that need it. For a warm Zoi, an echo of "you got a dog" gives "Wait, you got a dog?" and
    // then "Tell me everything!" as a second text.
    return { cue, slots: { echo: echoOf(sentence), thing: thingIn(sentence) } };
  },
  light: true,
  lines: {
    sour: [
      'If you say so.',
      'And this concerns me how?',
      'I see.',
      'Is there a point coming?',
      'Fascinating.',
      'Are we done?',
      'Noted.',
      'Quite.',
    ],
    consoling: [
      'No wonder you feel like that. Anybody would.',
      'That’s a lot for one person. | You’re not on your own with it, all right?',
      'I’m glad you told me. One thing at a time.',
    ],
    stung: ['I’m sorry. It came out wrong.', 'Sorry! I was aiming for funny.'],
    disbelief: ['Would I lie to you?', 'Ask anybody. Well, almost anybody.'],
    shrug: ['As you like.', 'Suit yourself. I’m here if that changes.'],
    order: ['All right, all right.', 'Yes, yes. I’m listening.'],
    begging: ['Well, since you ask so nicely.', 'I can hear the big eyes from here.'],
    advised: ['You may be right.', 'I might just do that.'],
    aboutMe: ['I’ll take your word for it.', 'Guilty, I expect.', 'So I’ve been told.'],
    hope: ['You and me both.', 'Fingers crossed. Toes too.'],
    need: ['I can pick some up on my way. Anything else?', 'Putting it on the list.'],
    reluctant: ['Then don’t. You’re allowed to say no, you know.', 'What’s putting you off?'],
    opinion: [
      'Could be. What’s your gut telling you?',
      'How sure are you, out of ten?',
      'Talk me through it.',
    ],
    approval: ['Isn’t it just?', 'I thought you’d appreciate it.'],
    detail: [
      'I can picture it exactly.',
      'Ah, now it makes sense.',
      'Somehow that doesn’t surprise me.',
      'This gets better and better.',
    ],
    cheering: ['That is such good news. You earned it!', 'I’m grinning like a fool over here.'],
    warm: [
      'Wait, {echo}? | Tell me everything!',
      '{thing}! Ooh, go on.',
      'I love that you tell me these things.',
    ],
    dry: [
      'So {echo}. I leave you alone for five minutes.',
      '{thing}. Naturally.',
      'I’m going to need more to go on.',
    ],
    teasing: [
      '{echo}? Of course. Only you.',
      'Why is it always {thing} with you?',
      'Your life is better than television.',
    ],
    formal: [
      'So {echo}? I should like to hear how that came about.',
      '{thing}, you say. Do go on.',
      'Well, I never.',
    ],
    slang: ['Wait, {echo}? Lol.', '{thing}?? Explain.', 'Huh. Wild.'],
    any: [
      'Hang on, {echo}? How did that happen?',
      '{echo}? I had no idea.',
      'Now I’m curious about {thing}.',
      'What’s the story with {thing}?',
      'Go on, I’m listening.',
      'Huh! What made you think of that?',
      'I hadn’t looked at it that way.',
      'Say more. I’m only {doing}.',
      'You might be onto something there.',
      'And how do you feel about it?',
      'I never know what’s coming when you text.',
      'That’ll be rattling round my head all {daypart}.',
      'You’ll have to tell me properly when I see you.',
      'Hm, give me a second to picture it.',
      'Is that a good thing or a bad thing?',
      'Never a dull moment.',
      'Fair point, I suppose.',
      'Keep talking, this beats what I was doing.',
    ],
  },
};

/** For what no topic knows: answer the form of the sentence, and pick up its words. */
export const ANYTHING_ELSE: Topic[] = [
  {
    hears: ({ plain }, { before }) => {
      if (!/\b(?:remember|what did i (?:just )?(?:say|tell you))\b/.test(plain)) return null;
      // Looks for an echo when the other asks about their own words, as in "what did i just say";
      // "do you remember our trip" gets none. Texts that yield no echo are skipped, so the newest
      // usable one is quoted. `before` leaves out the texts being answered, which keeps the
      // question itself from being quoted back.
      const echo = /\bi (?:just )?(?:say|said|tell|told)\b/.test(plain)
        ? before
            .map((text) => echoOf(sentenceOf(text)))
            .filter(Boolean)
            .at(-1)
        : undefined;
      // `recalled` may be set only with an echo in hand: a cue shuts out the other pools, and both
      // of its lines need {echo}. "remember to buy milk" gives `reminded`. If neither holds, the
      // cue is false and the `any` lines serve.
      return {
        cue: (echo && 'recalled') || (/^(?:please )?remember (?:to|that)\b/.test(plain) && 'reminded'),
        slots: { echo },
      };
    },
    lines: {
      recalled: ['You said {echo}. I do listen, you know.', 'That {echo}. Do I pass?'],
      reminded: ['Noted. It’s written on my hand.', 'I won’t forget. Probably.'],
      any: [
        'How could I forget? | You tell it better, though. Go on.',
        'Of course. I remember more than you give me credit for.',
      ],
    },
  },
  {
    hears(sentence) {
      const { plain, written, asks } = sentence;
      const deed = /(?<!\b(?:what|where|when|who|how|which) )\bshould i (?!do\b)(.+)/i.exec(written)?.[1];
      const slots = { thing: thingIn(sentence), deed: saidBack(deed) };
      // False for anything that is not a question, which passes the sentence on. A question that
      // fits no form, such as "who won the match", is still taken, without a cue; the dry, formal
      // and slang lines come into play just in that case.
      return asks && { cue: QUESTION_KINDS.find(([, form]) => form.test(plain))?.[0], slots };
    },
    light: true,
    lines: {
      puzzled: ['Sorry, that made more sense in my head.', 'Ignore me, I’m {doing} and texting at once.'],
      wanted: ['{thing}? Ask me nicely and we’ll see.', 'That depends. What’s in it for me?'],
      allowed: ['Go ahead. You hardly need my blessing.', 'Yes, all right. Just this once.'],
      themselves: [
        'You’re {you}, and I’d know your texts anywhere.',
        'Is this a test, {you}? I’m rather fond of you, if that helps.',
      ],
      doubted: ['Would I make it up?', 'Cross my heart.'],
      advice: [
        'If you’re asking, you already want to {deed}. | So do.',
        'Whatever you thought of first. It’s usually that.',
        'Sleep on it. If it still seems right tomorrow, it is.',
        'What would you tell me, if it were the other way round?',
      ],
      why: [
        'No grand reason. It’s just how I’m made.',
        'I’ve been asking myself the same thing.',
        'Long story. Buy me a coffee and you’ll get all of it.',
      ],
      when: ['Soon, I hope. I’ll tell you the minute I know.', 'Later this week, at a guess.'],
      present: [
        'Surprise me. As long as it has to do with {like}.',
        'Nothing! | Something small. With a bow.',
      ],
      faring: ['Much as ever, thanks for asking.', 'I can’t complain. Well, I can, and I do.'],
      lost: [
        '{thing}? Try the last place you sat down.',
        'Haven’t seen {thing}. Have you checked your pockets?',
      ],
      ever: ['No! Should I have? Tell me.', 'Not that I recall. Am I missing out?'],
      chore: ['Not yet. It’s next on my list, I swear.', 'I was just about to when you texted.'],
      aboutMe: [
        'Sometimes. What about you?',
        'Now and then. Why do you ask?',
        'Now there’s a question. You first.',
      ],
      yesNo: ['I think so, yes. Why?', 'Probably! Don’t hold me to it.', 'As far as I know, yes.'],
      dry: ['No idea. I could make something up, if that helps.'],
      formal: ['I am afraid I could not tell you. What is your own view?'],
      slang: ['Idk tbh. Why?'],
      any: [
        'I’d have to think about {thing}. What’s your guess?',
        'That’s a good question, and I really don’t know!',
        'You’re asking the wrong person. I only know about {like}.',
      ],
    },
  },
  {
    // While the Zoi is consoling, a bare "yes" or "no" is left alone, so that `REMARK` can answer
    // with comfort rather than "That settles it, then." The limit of three words keeps out longer
    // sentences that merely contain a yes or no. A sentence that fits both patterns counts as a
    // no. Since the topic opens, `textsFor` may add some news or a question after the short
    // answer.
    hears: ({ plain }, scene) =>
      !isConsoling(scene) &&
      plain.split(' ').length <= 3 &&
      (SAYS_YES.test(plain) || SAYS_NO.test(plain)) && { cue: SAYS_NO.test(plain) && 'no' },
    light: true,
    opens: true,
    lines: {
      no: ['Fair enough.', 'All right, I won’t push.', 'Ah well.'],
      any: ['Good, I hoped you’d say that.', 'That settles it, then.', 'Thought so!'],
    },
  },
  {
    hears:
      /^(?:(?:oh|ah|ok|okay|k|kk|cool|nice|great|good|fine|well|wow|omg|alright|right|true|same|me too|no problem|youre welcome|exactly|never mind|hm+|aw+|i see|i know|got it|deal|perfect|sounds good|will do|maybe|yay|lol)(?: |$)){0,3}$/,
    light: true,
    opens: true,
    react: 'like',
    lines: {
      sour: ['Quite.', 'Good.'],
      dry: ['Glad that’s settled.'],
      formal: ['Very good.'],
      slang: ['Yep yep.'],
      any: ['Anyway!', 'So there we are.', 'Mm-hm.', 'Right then.'],
    },
  },
  REMARK,
];
