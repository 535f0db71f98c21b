import { literal, pattern, wholeWords } from '../../../src/chatkit/pattern';
import type { Sentence } from './topic';

const SHORTHAND = new Map(
  Object.entries({
    u: 'you',
    ya: 'you',
    r: 'are',
    ur: 'your',
    y: 'why',
    wat: 'what',
    wanna: 'want to',
    gonna: 'going to',
    gotta: 'got to',
    gimme: 'give me',
    lemme: 'let me',
    dunno: "don't know",
    idk: "i don't know",
    luv: 'love',
    ily: 'i love you',
    imy: 'i miss you',
    wyd: 'what are you doing',
    wya: 'where are you',
    wdym: 'what do you mean',
    hru: 'how are you',
    wbu: 'and you',
    hbu: 'and you',
    gn: 'good night',
    gm: 'good morning',
    nite: 'night',
    pls: 'please',
    plz: 'please',
    np: 'no problem',
    wtf: 'what',
    idc: "i don't care",
    ty: 'thank you',
    thx: 'thank you',
    sry: 'sorry',
    soz: 'sorry',
    nvm: 'never mind',
    stfu: 'shut up',
    tmrw: 'tomorrow',
    tmr: 'tomorrow',
    tonite: 'tonight',
    rn: 'right now',
    mon: 'monday',
    tues: 'tuesday',
    wed: 'wednesday',
    thurs: 'thursday',
    fri: 'friday',
    abt: 'about',
    cuz: 'because',
    cos: 'because',
    bc: 'because',
    rly: 'really',
    smth: 'something',
    bf: 'boyfriend',
    gf: 'girlfriend',
    bday: 'birthday',
    im: "i'm",
    ive: "i've",
    youre: "you're",
    dont: "don't",
    cant: "can't",
    wont: "won't",
    didnt: "didn't",
    isnt: "isn't",
    fav: 'favourite',
    fave: 'favourite',
    favorite: 'favourite',
  }),
);

/** "ur" and "your" where "you're" is meant. */
const MEANT_YOU_ARE = pattern('gi')`\byour (?=${[
  /(?:so|such|an?|the|too|not|really|very|just|always|still|welcome|kidding|joking)\b/,
  /(?:annoying|boring|amazing|going|coming|being|making|getting|lying)\b/,
  /(?:mad|mean|rude|cute|funny|hot|nice|sweet|gross|dumb|stupid|crazy|right|wrong|lucky|ok|okay)\W*$/,
]})`;

/** Without shorthand, and otherwise as it was written. */
const spelledOut = (text: string): string =>
  text
    .replace(/^ya\b/i, 'yes')
    .replace(/[\p{L}\d]+/gu, (word) => SHORTHAND.get(word.toLowerCase()) ?? word)
    .replace(MEANT_YOU_ARE, "you're ");

const QUESTION_START = pattern()`^${[
  /whats?|whos?|wheres?|whens?|why|hows?|which|is|isnt|does|am i/,
  /(?:do|did|are|were|have|can|could|will|would|dont|arent) (?:you|we|they)/,
  /(?:should|can|do|did) i|(?:did|was|has|will|can) (?:he|she|it)|you (?:free|busy|ok|sure)/,
]}\b|^\w+ or \w+$`;

export const plainOf = (text: string): string =>
  (
    spelledOut(text)
      .toLowerCase()
      .replace(/['’]/g, '')
      .match(/[\p{L}\d]+(?::\d\d)?/gu) ?? []
  )
    .join(' ')
    .replace(/\b(i|you) a(m|re)\b/g, '$1$2');

export const GREETING =
  /^(?:he+y+a?|hi+(?:ya)?|hello+|hallo|yo+|howdy|hola|(?:good )?(?:morning|afternoon|evening))\b(?: there| again| you$)?/;

/** Without the hello and the reader's name, which would hide how the text begins and ends. */
export function withoutHello(text: string, reader: string): string {
  const name = `(?:${literal(reader)}|(?:mr|mrs|ms|dr) \\w+|mum|mom|dad|bro|sis|boss|babe|love(?! you)|darling|honey|dear|sweetie)`;
  return spelledOut(text)
    .replace(
      new RegExp(`${GREETING.source}[\\s,!.]*(?:${name}\\b[\\s,!.]*)?|^${name}(?:[,!.]\\s*|$)`, 'i'),
      '',
    )
    .replace(new RegExp(`(?:, ${name}|(?<=\\b(?:you|thanks|night|bye|doing|up)) ${name})(?=\\W*$)`, 'i'), '');
}

/** What people type before they come to the point. */
const RUN_UP = /^(?:(?:ok|okay|also|wait|btw|anyway|hey|um) (?=\w))+/;
const DAY_WORD = /\b(?:\w+day|tomorrow|tonight)\b/;
/** A day that is bad, before the one that would suit. */
const WRONG_DAY = pattern()`^(?:(?:actually|sorry) )?${DAY_WORD} (?:is bad|(?:doesnt|wont) work)(?: for me)? (?=\w)`;

export function sentenceOf(text: string, n?: number): Sentence {
  const [written, plain] = [spelledOut(text), plainOf(text).replace(RUN_UP, '').replace(WRONG_DAY, '')];
  return { written, plain, n, asks: text.includes('?') || QUESTION_START.test(plain) };
}

/**
 * A comma ends one too, before another suggestion or another day: "I can’t tomorrow, friday instead?"
 * But "are you free friday, can we have dinner?" is a single one.
 */
const SENTENCE_END = pattern('i')`(?<=[.!?])\s+|\n+|(?<=,)(?<!\bfree\b.*) (?=${[
  /(?:can|could) we\b|how about\b(?! you)|[^,]*\binstead\b/,
  pattern()`(?<=${DAY_WORD}[^,]*, )${DAY_WORD}(?=[^.!]*\?)`,
]})`;

export const sentencesIn = (text: string): string[] => text.split(SENTENCE_END).filter(Boolean);

/** What was said in a text, whose number is `n`. */
export const sentencesOf = (text: string, n?: number): Sentence[] =>
  sentencesIn(spelledOut(text)).map((written) => sentenceOf(written, n));

const OTHER_SIDE = new Map(
  Object.entries({
    i: 'you',
    me: 'you',
    my: 'your',
    mine: 'yours',
    myself: 'yourself',
    "i'm": "you're",
    im: "you're",
    "i've": "you've",
    ive: "you've",
    "i'll": "you'll",
    "i'd": "you'd",
    'i am': 'you are',
    'i was': 'you were',
    you: 'me',
    your: 'my',
    yours: 'mine',
  }),
);

/** The other's words as the Zoi would say them back: "my cat" is "your cat". */
export const turnedRound = (words: string): string =>
  words.replace(/\bi (?:am|was)\b|[\p{L}']+/giu, (word) => OTHER_SIDE.get(word.toLowerCase()) ?? word);

const MAX_ECHO_WORDS = 9;
const ABOUT_THEM = /^(?:i|im|ive|my)\b/i;
const FILLERS =
  /^(?:(?:so|well|oh|ok|okay|and|but|also|anyway|btw|omg|haha|lol|yeah|today|guess what)\b\W*)+/i;
const CLAUSE_END = /\s*(?:[^\p{L}\d\s'$£-]|\b(?:and|but|because|if you|lol|haha)\b).*$/iu;

/** The first clause, without what leads up to it. */
export const clauseOf = (written: string): string =>
  written.replace(/’/g, "'").replace(FILLERS, '').replace(CLAUSE_END, '').trim();

/** Some words of the other's, fit to stand inside a sentence of the Zoi's. */
export const saidBack = (words = ''): string =>
  turnedRound(clauseOf(words)).replace(/^\w/, (first) => first.toLowerCase());

/** A short statement about the other themselves, said back: "you bought a bike". */
export function echoOf({ written }: Sentence): string | undefined {
  const clause =
    written
      .split(', ')
      .map(clauseOf)
      .find((one) => ABOUT_THEM.test(one)) ?? '';
  const count = clause.split(' ').length;
  // Whether "you" turns into "I" or "me" takes grammar.
  const canTurn = !/\b(?:you|think|guess|mean|know|see|agree)\b|^i (?:do|did|will|can)$/i.test(clause);
  return canTurn && count > 1 && count <= MAX_ECHO_WORDS ? turnedRound(clause) : undefined;
}

const ENDS_A_THING = wholeWords([
  /i|you|we|he|she|they|it|that|which|who|the|an?|my|your|and|but|or|so|because|if|when|than|like/,
  /is|are|was|were|has|have|had|do|does|did|will|would|can|could|should|keeps?|got|went|ate|broke|said|came/,
  /\w+n'?t|\w{3,}ed|in|on|at|to|of|for|with|from|by|about|up|out|off|over|into/,
  /today|tonight|tomorrow|yesterday|this|last|next|again|now|just|too|yet|ever|all|here|there|lol|btw|tho|going/,
]);
const THING = /\b(an?|the|my|your|our) ((?:[\p{L}'-]+ ?){1,4})/giu;
const NO_THING =
  /^(?:bit|lot|little|while|few|same|way|time|day|moment|thing|best|worst|most|one|other|god)\b/i;

/** The last thing that the sentence names, said back: "a new bike", "your cat". */
export function thingIn({ written }: Sentence): string | undefined {
  const things = [...written.matchAll(THING)].flatMap(([, article = '', words = '']) => {
    const noun = words.split(ENDS_A_THING)[0]?.trim() ?? '';
    const isNoun = noun && noun.split(' ').length <= 2 && !NO_THING.test(noun);
    return isNoun ? `${turnedRound(article.toLowerCase())} ${noun}` : [];
  });
  return things.at(-1);
}

/** The world tells of people in the third person: "doing his rounds". */
export const asMine = (words: string): string =>
  words.replace(/\b(?:his|her)\b/g, 'my').replace(/\b(?:him|her)self\b/g, 'myself');
