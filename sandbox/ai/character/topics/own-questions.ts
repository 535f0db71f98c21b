/*
 * Catches the reply to a question that the Zoi has just asked. Nothing records an open question:
 * it is found again each time by matching the Zoi's last texts against the wordings in QUESTIONS.
 * ANSWER then picks from that question's replies by a yes, a no or a short free answer, while
 * HANDED_BACK lends the lines of another topic when the other returns the question. A reworded
 * question needs no other change, since its wording is also its key.
 */
import { pattern } from '../../../../src/chatkit/pattern';
import { isEchoOf } from '../fresh';
import { NO, NOT, YES } from '../invitations';
import type { Scene } from '../scene';
import type { Lines, Topic } from '../topic';
import { thingIn } from '../words';
import { HOW_ARE_YOU, WHAT_DOING } from './small-talk';

export const SAYS_YES = pattern()`^(?:oh |um |well )?${[YES, /i (?:have|did|do)$/]}\b`;
export const SAYS_NO = pattern()`^(?:oh |um |well )?${[NO, NOT, /not (?:really|yet|much)|never(?! mind)|nothing/]}\b`;

const SHORT_ANSWER = 4;
const WELL = /^(?:good(?! luck)|great|fine|well|ok|okay|alright)\b/;
/**
 * Needs a lead-in or the start of the text before the last word, so "fine, you?" and a bare "you?"
 * pass but "thank you" does not. The comma counts as a lead-in, hence the test on the written
 * text.
 */
const AND_YOU = /(?:^|,|\b(?:and|(?:how|what) about|ok|okay|good|fine|great|lol))\s*(?:you|yourself)\W*$/i;

interface Question {
  asks: Lines;
  /** By the cues "yes" and "no", and for any other answer. */
  answered: Lines;
  /** What "and you?" then asks. */
  back: Topic;
}

const HOW_ABOUT_YOU: Question = {
  asks: {
    formal: ['And how are you keeping?', 'How has your day been?'],
    slang: ['How’s ur day?'],
    any: ['How’s your day going?', 'How are things with you?'],
  },
  answered: {
    yes: ['Glad to hear it!', 'That’s what I like to hear.'],
    any: ['I’ll take that. Thanks for telling me.', 'Sounds like quite a day so far.'],
  },
  back: HOW_ARE_YOU,
};

/** What a Zoi asks to keep the talk going, and what they make of the answer. */
export const QUESTIONS: Question[] = [
  HOW_ABOUT_YOU,
  {
    asks: {
      formal: ['What is keeping you busy today?'],
      any: ['What are you up to?', 'What have I caught you in the middle of?'],
    },
    answered: {
      no: ['Doing nothing is underrated. Enjoy it.', 'Lucky you. Want to swap?'],
    },
    back: WHAT_DOING,
  },
  {
    asks: { young: [], any: ['Have you eaten, by the way?'] },
    answered: {
      no: ['I knew it. Put the phone down and eat something.'],
      yes: ['Good. One less thing for me to worry about.'],
      any: ['{thing}? I suppose that counts.', 'Hm. I’ll allow it.'],
    },
    back: WHAT_DOING,
  },
  {
    asks: { any: ['Doing anything nice at the weekend?'] },
    answered: {
      no: ['Then keep a bit of it free for me.'],
      yes: ['Ooh, what’s the plan?'],
      any: ['That sounds like a good way to spend it.'],
    },
    back: WHAT_DOING,
  },
  {
    asks: { any: ['Did you sleep all right?'] },
    answered: {
      no: ['I thought you sounded worn out. Go gently today.'],
      yes: ['Good. I’m jealous, but good.'],
      any: ['Well, there’s always tonight.'],
    },
    back: HOW_ARE_YOU,
  },
];

export const wasAsked = ({ asks }: Question, texts: string[]): boolean =>
  Object.values(asks)
    .flat()
    .some((ask) => isEchoOf(ask, texts));

/**
 * With several matches, the first in QUESTIONS wins, not the one asked last.
 */
const openQuestion = ({ justSaid }: Scene): Question | undefined =>
  QUESTIONS.find((one) => wasAsked(one, justSaid));

/** "And you?" hands the Zoi's own question back. */
export const HANDED_BACK: Topic = {
  hears: ({ written }, scene) =>
    AND_YOU.test(written) && { lines: (openQuestion(scene)?.back ?? HOW_ARE_YOU).lines },
};

export const ANSWER: Topic = {
  hears(sentence, scene) {
    const { plain, asks } = sentence;
    const lines = openQuestion(scene)?.answered;
    if (!lines || asks) return null;
    // No is tried before yes because WELL also takes the opening word of "well nothing". A cue
    // without lines for it is not heard, so "nothing" after "How's your day going?" gets no reply
    // here.
    const cue = (SAYS_NO.test(plain) && 'no') || ((SAYS_YES.test(plain) || WELL.test(plain)) && 'yes');
    // A day's news is better met on its own terms than as an answer.
    const fits = cue ? cue in lines : 'any' in lines && plain.split(' ').length <= SHORT_ANSWER;
    return fits && { cue, lines, slots: { thing: thingIn(sentence) } };
  },
};
