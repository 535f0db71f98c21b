/*
 * Words the standing rules of a prompt: what content is allowed, what form the answer takes, how
 * romance and loyalty stand, and which language to write in. The wording depends on the options
 * passed in and on the settings, which are read again at each call. `replyRules` returns its
 * blocks as a list and leaves joining them to the caller. The fields it describes are the ones a
 * reply may carry, so its text and the code that reads replies have to change together.
 */
import type { ChatBrain } from '../../../src/core/brain/chat';
import type { AgeLists, ReplyRuleOptions } from '../../../src/core/brain/reply';
import { MOODS } from '../../world/person';
import { deedsFor } from '../actions';
import { settings } from '../settings/record';
import { firstWord, lines, listed } from '../words';
import { T } from '.';

/**
 * The model is shown the moods in small letters, taken from the same list that the town uses, so a
 * new mood turns up here by itself.
 */
const MOOD_WORDS = MOODS.join(', ').toLowerCase();

const areOrIs = (who: string): string => (who === 'You' ? 'You are' : `${who} is`);

/**
 * An unknown age is treated just like a young one. If the reader is young and Mina's age is
 * unknown, the text opens with "You are under eighteen. Mina is of unknown age." The milder rule
 * stands only when both lists are empty.
 */
function contentRules({ young, unknown }: AgeLists): string {
  const reasons = [
    ...young.map((who) => `${areOrIs(who)} under eighteen.`),
    ...unknown.map((who) => `${areOrIs(who)} of unknown age.`),
  ];
  if (reasons.length === 0) return 'Keep it to what a family drama could show: nothing explicit or hateful.';
  return `${reasons.join(' ')} Nothing romantic, sexual or suggestive, whatever is asked, and nothing that encourages drink, drugs or harm. If the chat goes there, refuse and change the subject.`;
}

/**
 * The same words whichever optional fields this turn offers: they stand in the system message, which a
 * provider can reuse only while it does not change. So each field says for itself when it applies.
 */
export function replyRules({
  other,
  mood,
  bond,
  tone = bond,
  plead,
}: Pick<ReplyRuleOptions, 'other' | 'mood' | 'bond' | 'plead'> & { tone?: boolean }) {
  const them = firstWord(other);
  const errands = deedsFor('act');
  // These deeds need the errands as well as the bond. The line about them says "can also be",
  // which would hang in the air without the "do" line before it.
  const turns = errands && bond && deedsFor('lastingOn', 'deathOn');
  // An option that is off leaves a falsy entry in place of its line. `tone` follows `bond` unless
  // the caller sets it, so the two can be switched apart. The first two blocks keep their form
  // whatever the options, and only the name in them varies.
  return [
    listed('[How to reply]', [
      `Answer what ${them} actually said, first. Then add something of your own, or stop.`,
      'One thought to a text, mostly under twenty words. Match their length.',
      'Do not repeat yourself, sum up their text, or end every reply on a question.',
      'The [#3] and [Tuesday 19:05] before their texts are for you. Never write them.',
    ]),
    lines(
      '[The form of your answer]',
      'One JSON object and nothing else: {"status":"reply","texts":["first text","another, if you need it"]}',
      '"status" is "reply"; or, with no texts, "read" (you saw it and say nothing) or "unread" (you have not looked).',
    ),
    listed('Add these only when they apply:', [
      '"thought": one private sentence that you would not send.',
      `"feel": what you think of ${them} now, in a few words.`,
      mood &&
        `"mood": if the texts changed your mood, one of ${MOOD_WORDS}, then 1 to 3 for how much: "amused 2".`,
      tone &&
        '"tone": every time, how their texts came across: kind, encouraging, flirty, neutral, pushy, cold or hostile.',
      bond &&
        '"bond": only if something real passed between you, -3 to 3 for Friendship, Romance, Business or Family: {"Friendship":1}. Small talk moves nothing.',
      bond && '"about": if they changed your view of a third person: {"who":"first name","Friendship":-1}.',
      '"react": now and then, a tapback on their newest text: love, like, dislike, haha, emph or question.',
      '"reply_to": the number of their text that you are answering, if it is not the newest.',
      errands && `"do": only when you agree to do it now, in these very words: ${errands}.`,
      turns && `"do" can also be one of these, between adults who both want it: ${turns}.`,
      bond && `"block": only if ${them} has been cruel, or will not stop when told: why you block them.`,
      bond && `"call": true, rarely, if you would rather ring ${them} now than go on texting.`,
      plead.length > 0 &&
        `"plead": if you agree to put in a good word with ${plead.map(({ name }) => name).join(' or ')}, what you will say.`,
    ]),
  ];
}

/**
 * The order decides. A `flirt` of false silences even a couple, while undefined counts as no
 * choice and lets the partnership speak. Everybody else gets the general wording.
 */
function romanceWords(other: string, partner: boolean, flirt: boolean | undefined): string {
  if (flirt === false) return `You do not flirt with ${other}.`;
  if (partner) return `You and ${other} are in love. It shows in small things, not in every text.`;
  return T('romance.rules', { name: '', other });
}

function langLine(other: string, firstText = false): string {
  // A setting of nothing but spaces counts as no choice.
  const chosen = settings.getCfg().replyLang?.trim();
  if (chosen) return `Write your texts in ${chosen}.`;
  // When this side writes first, there may be no new text whose language could be followed, so the
  // line points to what the two commonly use.
  return `Write in the language that ${firstText ? 'the two of you use' : `${other} writes in`}.`;
}

/**
 * An outright choice wins, then the old switch. Only a real false means "classic"; a switch that
 * was never set goes on to the model's name, where capitals do not matter. With no model named,
 * the style is "cydonia".
 */
function promptStyle(): string {
  const { promptStyle: chosen, model = '', promptV2 } = settings.getCfg();
  if (chosen) return chosen;
  if (promptV2 === false) return 'classic';
  return /claude/i.test(model) ? 'claude' : 'cydonia';
}

export const rules = {
  contentRules,
  replyRules,
  langLine,
  promptStyle,
  groundingText: () => T('grounding'),
  // The ties are passed in but play no part in the wording; only the partnership and the flirt
  // setting do.
  romanceRules: (_ties, other, partner, flirt) => romanceWords(other, partner, flirt),
  // Says nothing to somebody without a partner, and nothing when the chat is with the partner.
  loyaltyText: ({ partner }, other) =>
    partner && partner !== other ? `Your partner is ${partner}, and you are loyal to them.` : '',
} satisfies Partial<ChatBrain>;
