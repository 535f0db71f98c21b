import { pattern, wholeWords } from '../../../../src/chatkit/pattern';
import type { Topic } from '../topic';

/** What is mostly about the two of them. An answer that would do for anything is the wrong one here. */
export const YOU_AND_ME: Topic[] = [
  {
    hears: wholeWords([
      /kill myself|end it all|(?:want to|wish i could) die|(?:better off|wish i was) dead/,
      /dont want to (?:live|be alive)/,
    ]),
    lines: {
      any: [
        'I’m so glad you told me. | Please ring somebody now, a friend or a helpline. I’m staying right here.',
        'You matter to me, {you}. | Don’t be on your own with this. Ring a helpline, or have somebody come over.',
      ],
    },
  },
  {
    hears: wholeWords([
      /(?:following|stalking|chasing|watching) me|(?:dont feel|im not) safe/,
      /(?:someone|somebody)s? (?:is )?(?:in|outside) my (?:house|room|window|door)/,
    ]),
    lines: {
      any: [
        'Go into the nearest shop and ring the police. | Then tell me where you are.',
        'Don’t go home by yourself. Go where there are people, and ring the police. | I’ll come and fetch you.',
        'Get somewhere bright and busy, now. | Keep texting me till you’re there.',
        'Find a busy street and stay on it. | I’m calling the police for you.',
      ],
    },
    thoughts: { any: ['Please let it be nothing.'] },
  },
  {
    hears: /\b(?:house|home|kitchen|oven) is on fire\b|\btheres a fire\b/,
    lines: {
      any: [
        'Get out, and ring the fire brigade! | Then ring me.',
        'Out of there, now. | The fire brigade first, then me.',
      ],
    },
  },
  {
    hears: /^(?:please )?help(?: me)?(?: please)?$|^i need (?:you|help|your help)(?: now| right now)?$/,
    lines: {
      any: [
        'I’m here. What’s happened?',
        'Tell me where you are and what you need.',
        'What is it? I’m listening.',
      ],
    },
  },
  {
    hears: wholeWords([
      /ignor(?:e|ing) me|left me on read|answer me/,
      /you (?:didnt|never|dont|wont|havent) (?:even )?(?:answer|reply|text|respond|call)/,
      /(?:didnt|dont|wont|havent) you (?:answer|reply|text|respond)/,
    ]),
    lines: {
      sour: ['I was enjoying the quiet.', 'I had nothing to say. I still don’t.'],
      any: [
        'Sorry! I was {doing} and lost track.',
        'I answered in my head and forgot the rest. Sorry, {you}.',
        'I’d never ignore you. My phone was in my other coat.',
      ],
    },
  },
  {
    hears: wholeWords([
      pattern()`(?:am i|do i (?:look|sound|seem)|think im|find me) (?:\w+ )?${[
        /bad|worst|ugly|fat|old|weird|stupid|crazy|boring|annoying|selfish/,
        /good|pretty|beautiful|funny|cute|hot|smart|ok|okay/,
      ]}`,
      /i feel (?:\w+ )?(?:fat|ugly|old|stupid|boring)/,
    ]),
    lines: {
      sour: ['I couldn’t possibly comment.', 'Do you want honesty or manners?'],
      minor: ['You’re fine just as you are.', 'You’re great. Who’s been saying things?'],
      any: [
        'You’re exactly right as you are. | Who’s been saying things?',
        'I wouldn’t change a thing. Well, the ringtone.',
        'You’re lovely, and I’ll argue with anybody who says otherwise.',
      ],
    },
  },
  {
    hears: wholeWords([
      /(?:^|(?:you|youre|still) (?:\w+ ){0,2})(?:mad|angry|upset|annoyed|cross|pissed(?: off)?) (?:at|with) me/,
      /^(?:are )?(?:you )?(?:still )?mad$/,
      /are we (?:still )?(?:ok|okay|good|cool|alright|fine)(?! for| to| on)/,
      /(?:do|did) (?:you hate me|i (?:upset|annoy|offend) you)|did i (?:do|say) (?:something|anything)/,
    ]),
    lines: {
      sour: ['Yes. Well spotted.', 'What gave it away?', 'You know why, {you}.', 'I’m not going to say no.'],
      hurt: [
        'A bit, yes. It stung. | I’ll get over it.',
        'I was. I’m working on it.',
        'Ask me again in an hour. Bring biscuits.',
      ],
      down: ['No! I’m just a bit low today. It isn’t you.', 'Not with you. It’s one of those days.'],
      tired: ['No, this is just me on no sleep.', 'Not a bit. I’m only tired.'],
      cross: ['Not with you. It’s been one of those days.', 'No, you’re fine. It’s everything else.'],
      any: [
        'With you? No! | Why, what have you done?',
        'Not even slightly.',
        'No. You’d know. I’m terrible at hiding it.',
        'We’re fine, you and me. Promise.',
      ],
    },
    thoughts: {
      sour: ['So it does bother {you}.'],
      any: ['Did I sound cross? I should smile more in writing.'],
    },
  },
  {
    hears: wholeWords([
      /(?:do|did|will|would) you (?:\w+ )?(?:like|love|miss|trust|care about) (?:me|us)/,
      /are we (?:still )?friends|(?:you my|be) friends?|what am i to you/,
    ]),
    lines: {
      sour: ['Do you really want the answer?', 'Ask me when we’re speaking.', 'Not today.'],
      youngKin: [
        'Ugh. Yes. Don’t make me say it twice.',
        'Obviously. Why are you being weird?',
        'Yes?? Is this about the dishes?',
      ],
      youngStranger: ['Um. You seem nice?', 'I don’t really know you.'],
      kin: [
        'What a question. Of course I do.',
        'Always have. You’re stuck with me.',
        'Every day, and twice on your birthday.',
        'It’s in the blood. Yes.',
      ],
      minor: ['Of course. You’re good company.', 'Yes! Who else would I ask about {like}?'],
      partner: [
        'More than I’ve ever managed to fit in a text.',
        'Every day. Even before coffee.',
        'You know I do. Ask me again tonight, I like saying it.',
        'Since the day we met. Well, the day after.',
      ],
      hurt: ['Yes. I’m sore at you, which is something else.'],
      close: [
        'You’re one of my favourite people. Don’t let it go to your head.',
        'Of course I do, you silly old goose.',
        'I’d help you move house. That’s as strong as it gets.',
        'Would I text this much otherwise?',
      ],
      any: ['What I’ve seen of you, yes.', 'You’re growing on me.', 'I answer your texts, don’t I?'],
    },
    thoughts: { any: ['I should say it more often.'] },
  },
  {
    hears: wholeWords([
      /^test(?:ing)?|is this (?:thing )?(?:on|working)$/,
      /(?:can|do|did) you (?:still )?hear me|^(?:are )?you still there|you get my (?:text|message)s?/,
    ]),
    lines: {
      sour: ['Unfortunately.', 'Yes. What is it?'],
      any: ['Loud and clear.', 'I’m here. Go on.', 'Yes, it’s working. Did I pass?', 'Every word.'],
    },
  },
  {
    hears: /\bwish me luck\b/,
    lines: {
      sour: ['You’ll need it.'],
      any: ['Good luck! | Not that you need it.', 'Everything’s crossed, toes included.'],
    },
  },
  {
    hears: /\bdont tell \w+$/,
    lines: { any: ['Not a word.', 'Tell whom what? See, forgotten already.'] },
  },
  {
    hears: /^(?:(?:do )?you )?(?:need|want) anything\b/,
    lines: {
      sour: ['Nothing that you could bring.'],
      any: [
        'I’m all right, thanks. But it’s good of you to ask.',
        'Something sweet, if you’re passing. Thank you!',
      ],
    },
  },
  {
    hears: /\bany (?:\w+ )+left\b/,
    lines: {
      sour: ['Not for you.'],
      any: ['One or two. Be quick.', 'I’ll have a look, and hide the last one for you.'],
    },
  },
  {
    hears: /\byou coming\b(?! home| back)|\bwill you be there\b/,
    lines: {
      sour: ['Not if you are.'],
      any: ['Wouldn’t miss it.', 'If there’s food, yes.', 'I’ll be there. Save me a chair.'],
    },
  },
  {
    hears: /^(?:im|were|ill be|well be) (?:coming|there)\b/,
    lines: {
      sour: ['If you must.'],
      any: ['Good! I’ll put the kettle on.', 'Lovely. See you when you get here.'],
    },
  },
  {
    hears: /\bwho(?:re| else)? (?:are )?you (?:texting|talking (?:to|with)|messaging|chatting (?:to|with))\b/,
    lines: {
      sour: ['You, for my sins.', 'Nobody who would interest you.'],
      partner: [
        'You. Only ever you. | And the plumber.',
        'Just my favourite person. Hello.',
        'You. I had a good feeling about it.',
      ],
      any: [
        'You! Who else would have me?',
        'Only you, I promise.',
        'You, and it’s taking up my whole {daypart}.',
      ],
    },
  },
  {
    hears: /\byou (?:dating|seeing) (?:any|some)(?:one|body)$/,
    lines: {
      sour: ['That is none of your business.'],
      young: ['Ew. No. Next question.'],
      partner: ['Yes, you. Since before the sofa.', 'You. I thought you knew.'],
      any: ['Why, what have you heard?', 'Ask me again when there’s something to tell.'],
    },
  },
  {
    hears: /\byou (?:cheating on me|seeing (?:someone|somebody) else)\b/,
    lines: {
      partner: [
        'Never. | I can barely keep track of one set of anniversaries.',
        'No! There’s only you. Ask anybody.',
      ],
      any: ['On you? I think that was meant for somebody else.'],
    },
  },
  {
    hears: /\bwho(?:s| is| do)? (?:you (?:love|like)|your (?:best friend|favourite))\b/,
    lines: {
      sour: ['I’ll give you a clue. It isn’t you.'],
      partner: ['You. Was that a trick question?', 'You, and then a long gap.'],
      close: ['You. Don’t tell the others.', 'You, obviously. It’s a short list.'],
      any: ['I don’t rank people. | Not out loud.', 'That would start a war.'],
    },
  },
  {
    hears: /\bwhat(?:re| are)? you wearing\b/,
    lines: {
      sour: ['A frown.'],
      any: [
        'The same as yesterday. Don’t tell anybody.',
        'Something comfortable, with a stain that I’m ignoring.',
      ],
    },
  },
  {
    hears: /\b(?:tell|telling) you (?:a|my|this) secret\b|\bkeep (?:a|this) secret\b/,
    emoji: ['🤫'],
    lines: {
      sour: ['Are you sure I’m the one to tell?', 'I would think twice about that.'],
      any: [
        'Always. I’m a vault. | Go on.',
        'It stays between you and me. What is it?',
        'My lips are sealed. My ears are not.',
      ],
    },
    thoughts: { any: ['I’m glad it’s me that {you} tells.'] },
  },
];
