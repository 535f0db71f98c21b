/*
 * Handles the making, changing and recalling of plans between two people, along with favours,
 * money and calls. Agreed plans are read back out of the prompt's text by plansIn, and newest
 * gathers the recent texts that show whether planning is under way. Short replies such as "ok" or
 * "where" are heard here only against that background. Where a topic finds a time, a plan or a
 * favour, it passes it on as slots for its lines, and a cue singles out the special cases.
 */
import { isPupil } from '../../../world/routine';
import { now } from '../../../world/world';
import {
  activityIn,
  changesPlan,
  dayIn,
  invites,
  isAllPlan,
  isDate,
  isPlanning,
  planMeant,
  saysWhen,
  suggestsTime,
  whenIn,
} from '../invitations';
import type { Scene } from '../scene';
import type { Sentence, Topic } from '../topic';
import { plainOf, saidBack, withoutHello } from '../words';

/**
 * Group 1 is the favour itself: "Can you feed the cat" gives "feed the cat". The lookbehind keeps
 * out "what can you do", and the lookahead phrases such as "would you like" or "could you tell",
 * which ask for no chore. "Do me a favour" counts only when "and" follows with the actual task.
 */
const REQUEST =
  /(?<!what |how )\b(?:(?:can|could|will|would) you(?: please)?|please) (?!like|rather|ever|be\b|believe|tell|say|miss\b|do me a (?:big |quick )?favou?r\b(?! and))(.+)/i;
/**
 * Only a text that opens with one of these verbs is an order, and the whole match is the favour.
 * "Go on" and "go figure" are set phrases, so they are kept out.
 */
const ORDER =
  /^(?:go (?!on\b|figure)|(?:clean|tidy|buy|bring|pick|get|take|feed|make|wash|cook|finish|save) ).+/i;

/**
 * Must keep step with the prompt's wording, or the plans vanish without an error. The g flag is
 * required by matchAll and the m flag lets each line hold a plan. "Plan with Anna: dinner, today
 * at 19:00, the pier." yields dinner, today, 19, 00 and the pier; plansIn turns the hour into 19 %
 * 12 = 7 and drops ":00", leaving "7". With 19:30 it is "7:30", and hour 0 becomes 12.
 */
const PLAN = /^Plan with [^:]+: (.+), (today|on \w+) at (\d+):(\d+), (.+)\.$/gm;
/**
 * The lookahead leaves "where are you" and "what time is it" to other topics, as neither asks
 * about a plan.
 */
const ASKS_WHEN =
  /^(?:so |and )?(?:what time|whens?|where|whats the plan|what are we doing)(?: was| did)?\b(?!.* (?:you|is it)\b)/;

/** What the talk is about: the other's last texts, and what the Zoi has just asked. */
const newest = ({ before, justSaid, sentences, me }: Scene): string[] => [
  ...before.slice(-3).map((text) => withoutHello(text, me.first)),
  ...justSaid.filter((text) => text.includes('?')),
  ...sentences.slice(0, -1).map(({ written }) => written),
];

/** The plans of the two, as the prompt names them. */
const plansIn = ({ prompt }: Scene) =>
  [...prompt.matchAll(PLAN)].map(([, what = '', day, hour, minutes, place]) => ({
    what,
    slots: { plan: what, day, place, hour: `${Number(hour) % 12 || 12}:${minutes}`.replace(':00', '') },
  }));

/**
 * Cuts the question words off and asks isAllPlan about the rest, so "what time was dinner" is
 * judged by " dinner" alone. "Still on" is enough by itself.
 */
const asksWhen = (plain: string): boolean =>
  (ASKS_WHEN.test(plain) && isAllPlan(plain.replace(ASKS_WHEN, ''))) || /\bstill on\b/.test(plain);

/**
 * Both days go through dayIn with the same today, so they are compared in one form. The first plan
 * that agrees is returned; with none the result is undefined, which lets the caller fall back with
 * ??.
 */
function planOnDayOf(plain: string, scene: Scene) {
  const { day: today } = now(scene.world);
  const asked = dayIn(plain, today);
  const plan = plansIn(scene).find(({ slots }) => dayIn(plainOf(slots.day ?? ''), today) === asked);
  return plan && { cue: 'taken', slots: plan.slots };
}

/**
 * Shared by INVITATION and DATE. Null means that the sentence invites to nothing; otherwise the
 * cue may still be undefined, when no special case holds.
 */
function invitation(sentence: Sentence, { me, busy }: Scene) {
  const { plain } = sentence;
  if (!invites(sentence)) return null;
  const [plan, when] = [activityIn(plain)?.name, whenIn(plain)];
  // Trims the plural so that either number is found: "parties" becomes "part", which is in "party"
  // too.
  const isAbout = (things: string[]) => things.some((thing) => plain.includes(thing.replace(/(ies|s)$/, '')));
  // The order of the keys is the ranking, since the lookup below takes the first that holds. A
  // disliked activity is thus turned down even when the Zoi is also busy, and a liked one is
  // accepted before anybody asks for the time. "Now" counts as a time, so it is never undated.
  const cues = {
    disliked: isAbout(me.dislikes) || (plan === 'a drink' && isPupil(me)),
    tiedUp: busy && /\bnow\b/.test(plain),
    liked: isAbout(me.likes),
    undated: !when && !/\bnow\b/.test(plain),
  };
  return { cue: Object.entries(cues).find(([, holds]) => holds)?.[0], slots: { plan, when } };
}

/** The phone may let only one sentence of a line through, so each must be a yes or none may. */
export const INVITATION: Topic = {
  hears: invitation,
  tone: 'kind',
  bond: 1,
  react: 'like',
  emoji: ['🙌', '😄'],
  lines: {
    sour: ['I don’t think so.', 'I’m busy. Indefinitely.', 'After everything? No.'],
    disliked: [
      'You know that’s my idea of a nightmare. | Could I tempt you with {like} instead?',
      'Anything but that, please.',
    ],
    tiedUp: [
      'Can’t right now, I’m {doing}. | After five?',
      'I’m stuck {where} till five. Hold that thought!',
    ],
    liked: ['Yes, you know me far too well!', 'I’m in, you had me at {plan}.'],
    undated: [
      'Count me in for {plan}! | When were you thinking?',
      'I’d like that. What time?',
      'Go on then, name the day.',
    ],
    warm: [
      'YES to {plan} {when}! | I’m already looking forward to it!',
      'Oh, I’d love to! {when} is perfect.',
    ],
    dry: [
      '{plan} {when} is fine by me, as long as you’re paying.',
      '{when} works, and I’ll try to contain myself.',
    ],
    teasing: ['My packed calendar says that {when} is miraculously free.'],
    formal: ['{plan} {when} would be delightful, and thank you for thinking of me.'],
    slang: ['I’m down for {plan} {when}.'],
    any: ['Yes, let’s! {when} is good for me.', 'I’m in, save me a seat.', 'Lovely idea, I’ll be there.'],
  },
  thoughts: { sour: ['The nerve.'], any: ['Something to look forward to.', 'We don’t do this enough.'] },
};

/** Only a couple can plan one. From anybody else it is flirting. */
export const DATE: Topic = {
  ...INVITATION,
  // Replaces only the test of INVITATION; lines, bond and thoughts are shared through the spread.
  hears: (sentence, scene) =>
    isDate(sentence.plain) && scene.cues.includes('partner') && invitation(sentence, scene),
};

/**
 * A time alone is not enough: the two must be planning already or have a plan in the prompt. If
 * the sentence also names an activity, it has to change a plan, because otherwise it reads as a
 * fresh invitation.
 */
export const NEW_TIME: Topic = {
  hears: (sentence, scene) =>
    suggestsTime(sentence, newest(scene)) &&
    (changesPlan(sentence) || !activityIn(sentence.plain)) &&
    (isPlanning(newest(scene)) || plansIn(scene).length > 0) && {
      slots: { when: whenIn(sentence.plain) },
    },
  react: 'like',
  lines: {
    sour: ['The hour isn’t the problem.'],
    dry: ['{when} is fine by me, and I’ll be the one on time.'],
    formal: ['{when} suits me perfectly and is in the diary.'],
    any: [
      '{when} works. See you then!',
      '{when} it is. Don’t be late!',
      'Sure, {when}, and I’ll warn my sofa.',
      '{when} suits me even better.',
    ],
  },
};

/**
 * DATE is not in this list and has to be taken up separately. Several entries repeat the
 * isPlanning test because their wording, such as "later" or "perfect", means nothing about a plan
 * outside such talk.
 */
export const PLANS: Topic[] = [
  {
    // The young meet no grown-up whom they hardly know, however the asking goes on.
    hears: ({ plain, written }, scene) =>
      scene.cues.includes('youngStranger') &&
      (isPlanning([written]) || (isPlanning(newest(scene)) && (saysWhen(plain) || asksWhen(plain)))),
    lines: {
      any: [
        'I don’t think so, sorry. You’d have to ask my parents.',
        'No thanks. I’ve got homework.',
        'I’m not going anywhere. Have you seen how much homework we get?',
      ],
    },
  },
  {
    // Here a plan already stands in the prompt, and its slots fill the hour, day and place. The
    // similar entry further down needs no plan and proposes a time or a meeting place instead.
    hears: ({ plain, written }, scene) =>
      asksWhen(plain) && planMeant([...scene.before, written], plansIn(scene)),
    lines: {
      sour: ['At {hour}. As agreed.'],
      dry: ['At {hour} {day}, {place}. | Write it on your hand.'],
      formal: ['{plan}, {day} at {hour}, {place}. It is in my diary.'],
      any: [
        'At {hour} {day}, {place}, remember?',
        '{plan} is at {hour} {day}, {place}. I’ve been counting the hours.',
        'Still at {hour} {day}, still {place}.',
      ],
    },
  },
  NEW_TIME,
  {
    // The whole text must be made of agreeing phrases: "ok great cant wait" passes, "ok but where"
    // does not.
    hears: ({ plain }, scene) =>
      isPlanning(newest(scene)) &&
      /^(?:(?:ok|okay|great|perfect|cool|deal|yay|sounds \w+|works for me|(?:i )?cant wait) ?)+$/.test(plain),
    react: 'like',
    lines: { sour: ['Good.'], any: ['It’s a plan, then.', 'Can’t wait!', 'Text me when you set off.'] },
  },
  INVITATION,
  {
    // Takes a text that is nothing but a vague time, such as "how about later" or "in 20 min". The
    // lines put off "now" and offer tonight.
    hears: ({ plain }, scene) =>
      isPlanning(newest(scene)) &&
      /^(?:like |how about |right |in )?(?:now|later|next week|whenever|(?:an|half an|\d+) (?:hour|min)\w*)$/.test(
        plain,
      ),
    lines: {
      sour: ['No.'],
      any: [
        'Give me an hour to write on my hand. | Are you free tonight?',
        'Let me finish {doing} first. | Are you free tonight?',
      ],
    },
  },
  {
    // Without "where" the cue is false and the lines suggest a time rather than a place.
    hears: ({ plain }, scene) =>
      isPlanning(newest(scene)) && asksWhen(plain) && { cue: plain.includes('where') && 'place' },
    lines: {
      place: [
        'Meet outside the Corner Cafe and take it from there?',
        'By the pier, at the end with the benches.',
      ],
      sour: ['There is nothing to be on time for.'],
      any: ['Say seven? That gives me time to get ready.', 'Any time after six suits me.'],
    },
  },
  {
    // "You free" is enough alone, but "you doing" or "you busy" needs a time as well; without one
    // it only asks what the Zoi is doing at the moment. A plan on the day in question brings the
    // cue "taken" with that plan's slots, and otherwise the time asked about is passed on.
    hears: ({ plain, asks }, scene) =>
      asks &&
      (/\b(?:you free|any plans|your plans|you (?:doing|up to|busy|around) later)\b/.test(plain) ||
        (/\byou (?:doing|up to|busy|around)\b/.test(plain) && whenIn(plain) !== undefined)) &&
      (planOnDayOf(plain, scene) ?? { slots: { when: whenIn(plain) } }),
    lines: {
      taken: ['Seeing you at {hour}, or have you forgotten?', 'I’m all yours from {hour}. {plan}, remember?'],
      sour: ['Not for you.', 'That depends entirely on who is asking.'],
      dry: ['{when}? Nothing I wouldn’t drop. Why?'],
      teasing: ['That depends. Is it fun, or is it carrying furniture?'],
      formal: ['I could make room in my diary {when}. Did you have something in mind?'],
      any: [
        'I might be {pastime}, unless you’ve got a better offer.',
        'I could make room {when}. What are you thinking?',
      ],
    },
  },
  {
    hears: /\b(?:on my way|omw|running late|(?<!dont )be late|be there in|be home (?:soon|late))\b/,
    react: 'like',
    lines: {
      dry: ['Understood. I had allowed for it.'],
      any: ['Take your time, I’ll be here.', 'Thanks for the warning! Don’t run.'],
    },
  },
  {
    hears: /\bi owe you\b/,
    lines: { sour: ['An apology.'], any: ['Nothing. Well, a biscuit.', 'I’ve lost count, so we’re even.'] },
  },
  {
    hears: /\b(?:(?:lend|borrow)(?!.* (?:your|an?|the)\b)|owe|money|cash|bucks)\b/,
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
      // REQUEST goes first as its group leaves out "can you"; ORDER has no such opening to remove.
      const asked = REQUEST.exec(written)?.[1] ?? ORDER.exec(written)?.[0];
      // "Can you help me" also matches REQUEST, but there is no task to repeat, so this cue makes
      // the Zoi ask what is needed.
      const unnamed = /\b(?:(?:your|some) help|help me$)/.test(plain);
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
