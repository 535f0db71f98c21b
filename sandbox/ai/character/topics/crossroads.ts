/*
 * Handles the texts that can change a relationship: breaking up, marrying, starting to date and
 * fighting. A test that returns an object with `do` names a deed to carry out, while a plain true
 * leads to a reply and nothing more. Entries that hear the same words run from the narrow to the
 * wide, so moving a wide one up would hide the deed below it. Breaking up takes two texts, and the
 * first is not stored here but read again from the scene.
 */
import { pattern, wholeWords } from '../../../../src/chatkit/pattern';
import type { Scene } from '../scene';
import type { Sentence, Topic } from '../topic';
import { sentencesOf, withoutHello } from '../words';

/**
 * The nested lookahead lets “im breaking up with you” through but not “im breaking up with him”,
 * which is news about somebody else.
 */
const LEAVES = wholeWords([
  /(?:we (?:should|need to|have to)|lets|want to|im) (?:break(?:ing)? up|split up|get(?:ting)? (?:a divorce|divorced))(?! with (?!you))/,
  /(?:want|need) a divorce|divorce me|im leaving you|its over between us/,
]);
/** Not "I’m sorry I said we should break up", nor "do you want a divorce?" */
const MEANS_IT = pattern()`^(?:(?:yes|no|but|so|im sorry but|honestly|i|think|really|still|just) )*${LEAVES}`;
/**
 * Fills the whole sentence and never says what is meant, so it counts only when the text before it
 * spoke of leaving.
 */
const INSISTS = /^(?:no |yes )?(?:im (?:serious|sure)|i (?:really )?mean it|its over)$/;
/**
 * PROPOSES and ASKS_OUT are also read by feelings.ts while it loads. Importing that file from here
 * would make a cycle in which they may not exist yet.
 */
export const PROPOSES = wholeWords(
  /marry me|be my (?:wife|husband)|(?:lets|shall we|should we|we should|want to) get married/,
);
export const ASKS_OUT = wholeWords(/be my (?:girlfriend|boyfriend)|(?:go out with|date) me/);
const FIGHTS = wholeWords(/fight me|(?:(?<!dont )want to|lets) fight(?! for| about)|take this outside/);

/**
 * The lowest friendship that gets a yes, itself included: 39 is turned down, 40 is not.
 */
const DATES_FROM = 40;

/**
 * Looks at the last earlier text alone, so a text about something else in between starts the count
 * afresh. The greeting has to come off first, because MEANS_IT is anchored to the start of a
 * sentence. The fallback covers a first text, which has nothing before it.
 */
const hasSaidSo = ({ before, me }: Scene): boolean =>
  sentencesOf(withoutHello(before.at(-1) ?? '', me.first)).some(({ plain }) => MEANS_IT.test(plain));

/**
 * Holds for a partner only. Anybody else who writes the same words reaches the entry that hears
 * LEAVES and is told there is nothing to end.
 */
const leaves = ({ plain }: Sentence, scene: Scene): boolean =>
  scene.cues.includes('partner') && (MEANS_IT.test(plain) || (INSISTS.test(plain) && hasSaidSo(scene)));

/**
 * Has no deed, so saying it once changes nothing and leaves room to take it back.
 */
const BREAK_UP: Topic = {
  hears: leaves,
  tone: 'cold',
  feel: 'Hurt that they want to leave',
  lines: {
    warm: ['What? No. Where is this coming from? | Please, talk to me tonight.'],
    dry: ['I’ve read that three times. It keeps saying the same. | Talk to me tonight.'],
    formal: ['I did not see that coming. May we speak about it in person?'],
    any: [
      'Not in a text. | If you mean it, say it to my face.',
      'Where is this coming from? Can we talk about it tonight?',
      'Tell me what’s wrong first. We’ve mended worse.',
      'No. I’m not letting go of us that easily.',
    ],
  },
  thoughts: {
    any: ['How long has {you} been thinking about this?', 'Breathe. It’s only a text. It’s only a text.'],
  },
};

/** What changes for good how two people stand. A yes comes before the answer for when it can’t be one. */
export const CROSSROADS: Topic[] = [
  {
    ...BREAK_UP,
    // “We should break up” is met by BREAK_UP; “im serious” in the next text then passes both
    // checks here and ends it. These keys must follow the spread to replace its test and lines,
    // while tone, feeling and thoughts carry over.
    hears: (sentence, scene) => leaves(sentence, scene) && hasSaidSo(scene) && { do: 'break up' },
    lines: {
      any: [
        'You really mean it. | All right. I won’t beg.',
        'Then that’s that. | It was good, you know. Most of it.',
        'All right. It’s over. | I’m keeping the good saucepan.',
      ],
    },
  },
  BREAK_UP,
  {
    hears: LEAVES,
    lines: {
      kin: [
        'You can’t break up with family. I’ve looked into it.',
        'I think that was meant for somebody else. | Are you all right?',
      ],
      minor: ['I think that was meant for somebody else.'],
      partner: ['Let’s not, then. I’d miss you too much.', 'I’d rather keep you. That’s settled.'],
      player: ['You can’t leave me. You live in my phone.', 'From what? You’re the voice in my head.'],
      any: ['We’d have to be together first.', 'From what? | I think that was meant for somebody else.'],
    },
  },
  {
    // Stands above the next entry because a spouse who also has the partner cue would otherwise be
    // married a second time.
    hears: ({ plain }, { tie }) => PROPOSES.test(plain) && tie.label === 'Spouse',
    tone: 'flirty',
    react: 'love',
    emoji: ['❤️'],
    lines: {
      any: [
        'We did that already. There was cake.',
        'I said yes the first time. It still stands.',
        'Again? I’d do it again. | Same guests, better band.',
      ],
    },
  },
  {
    hears: ({ plain }, { cues }) => PROPOSES.test(plain) && cues.includes('partner') && { do: 'get married' },
    tone: 'flirty',
    react: 'love',
    emoji: ['💍', '❤️'],
    lines: {
      any: [
        'Yes. | YES. Town hall, now, before one of us wakes up!',
        'I thought you’d never ask. Yes!',
        'Yes! | I’m telling everybody.',
      ],
    },
    thoughts: { any: ['I’ll remember this text for ever.'] },
  },
  {
    // The same test as the entry above but without the deed, so the couple stay as they are.
    hears: ({ plain }, { cues }) => PROPOSES.test(plain) && cues.includes('partner'),
    tone: 'flirty',
    lines: { any: ['Ask me again in person. On one knee, please.', 'One day, yes. Just not by text.'] },
  },
  {
    // Every condition must hold before the object is returned. A request that fails one of them
    // can still be met by the flirting entry in feelings.ts, which hears ASKS_OUT too.
    hears: ({ plain }, { cues, friendship }) =>
      ASKS_OUT.test(plain) &&
      friendship >= DATES_FROM &&
      !cues.some((cue) => cue === 'partner' || cue === 'noRomance') && { do: 'start dating' },
    tone: 'flirty',
    react: 'love',
    emoji: ['🥰'],
    lines: {
      any: [
        'I’ve been hoping you’d ask. Yes!',
        'Yes. | I’m smiling at my phone like an idiot.',
        'Took you long enough. Yes, please.',
      ],
    },
    thoughts: { any: ['Don’t type anything silly now.'] },
  },
  {
    // Takes both bad blood and the absence of a close or protected tie. Someone cross who is also
    // kin fails the last check and gets a joking refusal from the next entry.
    hears: ({ plain }, { cues }) =>
      FIGHTS.test(plain) &&
      cues.some((cue) => ['sour', 'hurt', 'cross'].includes(cue)) &&
      !cues.some((cue) => ['minor', 'kin', 'partner'].includes(cue)) && { do: 'fight' },
    lines: {
      any: ['Fine. Outside, now.', 'You asked for it. | Take your glasses off.', 'Gladly. Bring a plaster.'],
    },
  },
  {
    hears: FIGHTS,
    lines: {
      sour: ['I have nothing to prove to you.', 'No. Go for a walk.'],
      minor: ['No! We’d both get grounded.', 'Only at video games.'],
      any: [
        'I bruise like a peach. Can we settle it with biscuits?',
        'Let’s not. One of us would cry, and it would be me.',
        'I’ll allow a pillow fight. Nothing above the neck.',
      ],
    },
  },
];
