/**
 * The words in which people ask each other out, say when, and say yes or no. The town answers by them, and what it
 * agrees to is booked by them.
 */
import { pattern, wholeWords } from '../../../src/chatkit/pattern';
import { capitalised } from '../../../src/chatkit/words';
import { weekdayOf } from '../../world/calendar';
import { PLACE_KEYS, type PlaceKey } from '../../world/places';
import type { Sentence } from './topic';
import { plainOf, sentenceOf, sentencesOf } from './words';

export interface Activity {
  words: RegExp;
  name: string;
  /** Finishes "They are …" and "Back to …". */
  doing: string;
  at: PlaceKey;
  usualHour: number;
}

const ROWS: [words: RegExp, name: string, doing: string, at: PlaceKey, usualHour: number][] = [
  [/a date|date night/, 'date night', 'having a night out', 'pier', 19],
  [/dinner|supper/, 'dinner', 'having dinner', 'pier', 19],
  [/lunch/, 'lunch', 'having lunch', 'cafe', 12],
  [/breakfast|brunch/, 'breakfast', 'having breakfast', 'bakery', 8],
  [/coffee|latte|cafe/, 'coffee', 'having coffee', 'cafe', 13],
  [/tea/, 'tea', 'having tea', 'cafe', 16],
  [/barbecue|bbq/, 'a barbecue', 'having a barbecue', 'park', 18],
  [/pizza/, 'pizza', 'sharing a pizza', 'pier', 19],
  [/picnic/, 'a picnic', 'having a picnic', 'park', 13],
  [/eat|food|bite/, 'food', 'eating at the market', 'pier', 19],
  [/drinks?|beers?|wine|bar|pub/, 'a drink', 'having a drink', 'pier', 20],
  [/movies?|films?|cinema/, 'a film', 'watching a film', 'library', 20],
  [/karaoke/, 'karaoke', 'singing karaoke', 'cafe', 20],
  [/party/, 'a party', 'dancing at a party', 'pier', 20],
  [/dance|dancing/, 'dancing', 'dancing', 'pier', 20],
  [/run|running(?! late)|jog/, 'a run', 'going for a run', 'park', 7],
  [/swim|swimming|beach/, 'a swim', 'going for a swim', 'pier', 14],
  [/walk|stroll|hike|park|pier/, 'a walk', 'taking a walk', 'park', 15],
  [/shopping/, 'shopping', 'going round the shops', 'pier', 14],
  [/play|games?|chess/, 'a game', 'playing a game', 'park', 16],
  [
    /hang|catch up|meet|come|visit|free|(?<=you )around|do something/,
    'a catch-up',
    'catching up',
    'cafe',
    16,
  ],
];

/** The first that fits names the plan. */
export const ACTIVITIES = ROWS.map(
  ([words, name, doing, at, usualHour]): Activity => ({
    words: wholeWords(words),
    name,
    doing,
    at,
    usualHour,
  }),
);

const INVITES = wholeWords([
  /(?<!\bi |\bi dont |\bi just |what do you )want to(?! know| hear| talk)/,
  /(?<!\bwh\w+ |what time )(?:we should|should we|can we|could we)(?! talk)/,
  /lets(?! not| talk| see)|shall we|would you like to|fancy(?! (?:him|her|them)\b)|how about(?! you)/,
  /(?:up|down|free(?: \w+){0,2}) for|(?:join|meet) me|join us|meet up|come (?:over|round|with|to|by|and)/,
]);

const PART = /morning|afternoon|evening|night/;
const WEEKDAY = pattern()`(?:sun|mon|tues|wednes|thurs|fri|satur)day|(?:sat|sun)(?=$|\n| (?:at\b|\d|${PART}))`;
const DAY = wholeWords([
  pattern()`(?:after work )?(?:today|tonight|tomorrow|(?:(?:on|this|next) )?${WEEKDAY})(?: ${PART})?`,
  pattern()`this ${PART}|after work|(?:this|next) weekend`,
]);

const HOURS = 'noon one two three four five six seven eight nine ten eleven twelve'.split(' ');
/** A number, or a word after one like "at". */
const BARE_HOUR = pattern()`\d{1,2}|(?<=\b(?:at|around|after|say|it|half|past) )${HOURS}`;
const HOUR = pattern()`(?<!\b(?:in|for) )\b(half (?:past )?)?(${BARE_HOUR})(?:[: ]?(\d\d))?(?: ?[ap]m)?\b(?! (?:hours?|minutes?|mins|days|people|of)\b)`;

/** From when on a bare hour counts, and the hour that the words mean by themselves. */
const PARTS_OF_DAY: [words: RegExp, from: number, usualHour: number][] = [
  [/\d ?am\b|morning/, 0, 9],
  [/afternoon/, 12, 15],
  [/\d ?pm\b|noon|night|evening|after work/, 12, 19],
];

/** What else may stand in a text that is all about a plan. */
const SMALL_WORDS = wholeWords(
  [
    /so|then|how|what|about|maybe|or|and|instead|rather|actually|again|sorry|please|lol/,
    /i|we|you|it|that|our|the|me|to|at|on|around|after|from|of|for|with|there|meeting/,
    /can|could|should|would|be|is|are|do|lets|say|make|move|push|reschedule|going|having|getting|was thinking(?! (?:about|of)\b)/,
    /no|yes|yeah|ok|sure|works?|good|great|fine|better|perfect/,
  ],
  'g',
);
const CHANGES = wholeWords(/instead|make it|move|push|reschedule|rather|earlier|later/);
const CALLS_OFF = wholeWords([
  /(?<!\byou )(?:cant|wont) (?:make it|come|meet)(?! (?:my|the|home|back)\b)/,
  pattern()`(?:cant|wont) (?:make|do) ${[DAY, ...ACTIVITIES.map(({ words }) => words)]}`,
  pattern()`i cant(?: (?:${DAY}|anymore|after all))?$|so no \w+ ${DAY}`,
  /im not coming|we skip|cancel(?:ling)?|call it off|rain check|something came up/,
]);

/** How people say yes and no to anything. */
export const YES = /yes+|yeah?|yep|yup|sure|of course|definitely|absolutely/;
export const NO = /no(?! way| idea| problem| worries)|nope|nah/;
export const NOT = /(?:of course|definitely|absolutely|rather) not(?! a\b)/;

const ACCEPTS = wholeWords([
  YES,
  /ok|okay|perfect|deal|delightful/,
  /(?:love|like) (?:to(?! but)|that(?! you))|sounds \w+|looking forward|cant wait|lets(?! not| see| talk)/,
  /count me in|im (?:in|down|there)|ill be there|see you (?:then|there)|dont be late/,
  /works|suits me|fine by me|good for me|is \w+ free|go on then|its a (?:date|plan)/,
]);
const REFUSES = wholeWords([
  pattern()`^${[NO, /no (?:way|idea)/]}`,
  NOT,
  /cant(?! wait)|wont|dont think|not (?:for|free|going|really|sure|today|tonight|tomorrow)/,
  /sorry|afraid|unfortunately|busy|stuck|maybe|another time|rain check|never mind|anything but|nightmare/,
]);

export const activityIn = (plain: string): Activity | undefined =>
  ACTIVITIES.find(({ words }) => words.test(plain));

/** Only a couple can have one. */
export const isDate = (plain: string): boolean => activityIn(plain)?.name === 'date night';

export const isFor =
  (activity?: Activity) =>
  ({ what }: { what: string }): boolean =>
    activity !== undefined && activityIn(plainOf(what)) === activity;

/** Of some plans the one that these texts named last, else the next. */
export function planMeant<Plan extends { what: string }>(texts: string[], plans: Plan[]): Plan | undefined {
  const named = texts.flatMap((text) => sentencesOf(text)).map(({ plain }) => activityIn(plain));
  return named.reverse().flatMap((activity) => plans.find(isFor(activity)) ?? [])[0] ?? plans[0];
}

export const saysHour = (plain: string): boolean => HOUR.test(plain);

/** As one would say it back: "Saturday at 8". */
export function whenIn(plain: string): string | undefined {
  const day = DAY.exec(plain)?.[0].replace(/\w{3,}day/, capitalised);
  const hour = HOUR.exec(plain)?.[0];
  return [day, hour && `at ${hour}`].filter(Boolean).join(' ') || undefined;
}

/** The running day that is meant, within a week from `today`. */
export function dayIn(plain: string, today: number): number | undefined {
  const words = DAY.exec(plain)?.[0].replace('weekend', 'saturday');
  if (!words) return undefined;
  if (words.includes('tomorrow')) return today + 1;
  const isNamed = (day: number) => words.includes(weekdayOf(day).slice(0, 3).toLowerCase());
  const ahead = [0, 1, 2, 3, 4, 5, 6].find((days) => isNamed(today + days));
  return today + (ahead ?? 0);
}

/** The minute of the day. Of the two that "at 8" can be, the one at which people do such a thing. */
export function clockIn(plain: string, usualHour: number): number | undefined {
  const [, half, hour, minutes = half ? 30 : 0] = HOUR.exec(plain) ?? [];
  const [, from, partly] = PARTS_OF_DAY.find(([words]) => words.test(plain)) ?? [];
  if (!hour) return partly && partly * 60;
  const earliest = from ?? Math.min(usualHour - 6, 12);
  const stated = HOURS.includes(hour) ? HOURS.indexOf(hour) : Number(hour);
  const meant = stated > 12 ? stated : earliest + ((stated - earliest + 24) % 12);
  return meant * 60 + Number(minutes);
}

/** "The park" and "Blossom Park" both give the key. */
export const A_PLACE = new RegExp(`(?:the )?(?:\\w+ )?\\b(${PLACE_KEYS.join('|')})\\b(?: station)?`);

/** Where to meet: "mine" is the home of whoever asks. */
export type Meeting = PlaceKey | 'mine' | 'yours';

export function placeIn(plain: string): Meeting | undefined {
  if (/\b(?:your place|yours|can i come)\b/.test(plain)) return 'yours';
  if (/\b(?:my place|mine|ours|home|come (?:over|round))\b/.test(plain)) return 'mine';
  return A_PLACE.exec(plain)?.[1] as PlaceKey | undefined;
}

/** The sentence says what, when or where, and nothing else. */
export const isAllPlan = (plain: string): boolean =>
  [activityIn(plain)?.words ?? '', DAY, HOUR, /\d+/g, A_PLACE, SMALL_WORDS]
    .reduce((rest: string, words) => rest.replace(words, ''), plain)
    .trim() === '';

/** "How was school today?", "are you ok today?" and "do you work on friday?" suggest no time. */
const ASKS_AFTER = pattern()`${[
  pattern()`\bhow(?: are| was|(?: is|s) (?!\d|${DAY}))`,
  /\b(?:i|you|at|to) work\b/,
  /^(?:are )?you (?!free\b)(?:at (?:the )?)?\w+ (?:today|tonight)$/,
]}`;

/** "Sunday instead", "dinner at 8" or "8?". */
export const saysWhen = (plain: string): boolean =>
  whenIn(plain) !== undefined && !ASKS_AFTER.test(plain) && isAllPlan(plain);

/** What may stand before an invitation: "sure, tea at 5?" and "do you want a drink?" */
const RUN_UP = pattern()`^(?:${YES} )?(?:(?:(?:do )?you )?want (?:an? |some )?)?`;

/** "Coffee tomorrow" invites as much as a whole sentence does. */
export const invites = ({ plain, asks }: Sentence): boolean =>
  INVITES.test(plain) ||
  (activityIn(plain)?.words.exec(plain.replace(RUN_UP, ''))?.index === 0 && (asks || saysWhen(plain)));

export const changesPlan = ({ plain }: Sentence): boolean => CHANGES.test(plain) && saysWhen(plain);

export const callsOff = ({ plain }: Sentence): boolean => CALLS_OFF.test(plain);

export const isPlanning = (texts: string[]): boolean =>
  texts.some(
    (text) =>
      [invites, changesPlan, callsOff].some((plans) => plans(sentenceOf(text))) ||
      /\b(?:free|you around)\b/i.test(text),
  );

/** A new time for a plan, or the answer to "When?". */
export const suggestsTime = (sentence: Sentence, before: string[]): boolean =>
  saysWhen(sentence.plain) && (changesPlan(sentence) || invites(sentence) || isPlanning(before));

export const refuses = (text: string): boolean => sentencesOf(text).some(({ plain }) => REFUSES.test(plain));

/** To say the time back is a yes too. */
export const agrees = (text: string): boolean =>
  !refuses(text) &&
  sentencesOf(text).some(({ plain, asks }) => ACCEPTS.test(plain) || (!asks && saysWhen(plain)));
