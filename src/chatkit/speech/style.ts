/*
 * Rewrites a typed chat text so that it can be read aloud. callStyle sends the text through a
 * fixed chain of replacements; those that depend on context go through rewrite, which hands a
 * Rewrite function the match and the text on both sides of it. The last step mends the spacing and
 * marks that the others leave behind. Only the turn object outlives a call: passing the same one
 * for each piece lets a whole turn laugh once.
 */
import { LEADING_SPACE, pattern } from '../pattern';
import { capitalised, startsWithCapital } from '../words';

/** What a call turn has said so far. */
interface TurnState {
  laughed?: boolean;
}

export interface StyleOptions {
  /** False for a call in another language: its abbreviations and its small letters are not those of English. */
  english?: boolean;
}

/**
 * The keys go unescaped into ABBREVIATION and are looked up in small letters, so a new one must be
 * lower case and free of pattern characters.
 */
const SAID: Record<string, string> = {
  rn: 'right now',
  abt: 'about',
  af: 'as hell',
  tho: 'though',
  idk: "I don't know",
  ngl: 'not gonna lie',
  tbh: 'to be honest',
  imo: 'in my opinion',
  omg: 'oh my god',
  btw: 'by the way',
  u: 'you',
  ur: 'your',
  pls: 'please',
  plz: 'please',
  thx: 'thanks',
  ty: 'thank you',
  smth: 'something',
  rly: 'really',
  ppl: 'people',
  ofc: 'of course',
  wyd: 'what are you doing',
  hbu: 'how about you',
  wbu: 'what about you',
  nvm: 'never mind',
  jk: 'just kidding',
  srsly: 'seriously',
  fr: 'for real',
  tmrw: 'tomorrow',
  tmr: 'tomorrow',
  bc: 'because',
  b4: 'before',
  gr8: 'great',
  ily: 'I love you',
  omw: 'on my way',
  brb: 'be right back',
  ikr: 'I know, right',
  irl: 'in real life',
  lmk: 'let me know',
  np: 'no problem',
  bday: 'birthday',
  msg: 'message',
  txt: 'text',
  wtf: 'what the hell',
  k: 'okay',
  kk: 'okay',
  r: 'are',
};

const setOf = (words: string) => new Set(words.split(/\s+/));

/** Short words that are shouted when they come in capitals. */
const SHOUT =
  setOf(`YOU THE AND BUT NOT NO SO YES YEP WAS ARE HOW WHY WHO ALL WOW HEY BAD BIG GOD LOT MY ME IS IT
  DO GO BE WE HE SHE HER HIM HIS OUR OUT CAN NOW TOO YAY OH AH UGH AM AN AT BY FOR OF ON OR TO UP ANY FUN HOT
  MAD SAD ODD DID HAD HAS GET GOT LET SAY SEE TRY WAY ONE TWO SIX TEN YET OFF OWN NEW OLD MAN DAY BED CAR CAT
  DOG EAT ATE RUN SUN WHAT`);
const ACRONYM = setOf('NASA NATO ASAP LGBT LGBTQ HTML JSON USSR NYPD UCLA AIDS OPEC UNESCO UNICEF NAACP');

const LETTER = 'A-Za-zÀ-ɏ';
/** Beside these an abbreviation is part of something else: U.S., R&B, k-pop. */
const JOINED = `${LETTER}\\d'’.&-`;
const CLOSERS = `["'”’)\\]]*`;

/**
 * The character after a face is only looked at, not taken, so in "xD <3" the blank is still there
 * to open the second match.
 */
const FACE = /(^|\s)(?:<\/?3+|[xX]D+|>_<|T_T|-_-|[oO]_[oO]|\^_*\^|:3|[uoUO][wW][uoUO])(?=$|[\s.,!?])/g;
const ELLIPSIS = pattern('g')`${LEADING_SPACE}(?:\.{2,}|…)+\s*`;
/**
 * A full stop may follow only when no letter comes after it: "idk." is expanded, the "U" of "U.S."
 * is not.
 */
const ABBREVIATION = new RegExp(
  `(?<![${JOINED}])(?:${Object.keys(SAID).join('|')})(?=$|[^${JOINED}]|\\.(?![${LETTER}]))`,
  'gi',
);
const laughs = (forms: string) => new RegExp(`(?<![${LETTER}])(?:${forms})(?![${LETTER}])`, 'gi');
const LAUGH_ALOUD = '(?:ha){2,}h*|(?:he){2,}h*|hihi+';
const LAUGH = laughs(`l+o+l+z?|lmf?a+o+|rofl|${LAUGH_ALOUD}`);
/** "Zo veel lol" is Dutch for "so much fun". */
const LAUGH_ELSEWHERE = laughs(`lmf?a+o+|rofl|${LAUGH_ALOUD}`);
const CAPITAL_WORD = /\b[A-Z][A-Z'’]*[A-Z]\b/g;
export const AT_SENTENCE_START = new RegExp(`(?:^|[.!?]${CLOSERS}\\s)\\s*$`);
/** The full stop of "Mr." ends no sentence. */
const END_BEFORE = new RegExp(`(?:(?<!\\b[A-Z][a-z]{0,2})\\.|[!?])${CLOSERS}\\s+`);
const END_AFTER = new RegExp(`[.!?]${CLOSERS}(?:\\s|$)`);

/**
 * `before` and `after` are cut from the text as it was when the step began, so in "SEE YA LATER"
 * the word "YA" still has "LATER" in capitals beside it.
 */
type Rewrite = (found: string, before: string, after: string) => string;

/** For a pattern without groups. */
const rewrite = (text: string, what: RegExp, to: Rewrite): string =>
  text.replace(what, (found, at: number) => to(found, text.slice(0, at), text.slice(at + found.length)));

/**
 * In "maybe ... not" the match begins with the blank, so the pause becomes a comma; in "well...
 * maybe" it begins with the dots, and they stay. Before a capital the dots end the sentence.
 */
const sayEllipsis: Rewrite = (dots, before, after) => {
  if (!before.trim() || /[,.;:!?]$/.test(before)) return after ? ' ' : '';
  if (!after) return '.';
  if (/^[,.;:!?]/.test(after)) return '';
  if (/^["'“‘([]?[A-Z]/.test(after)) return '. ';
  return /^\s/.test(dots) ? ', ' : '... ';
};

const sayAbbreviation: Rewrite = (typed, before) => {
  const said = SAID[typed.toLowerCase()] ?? typed;
  // "Omg" is capitalised anywhere, but "OMG" only at a sentence start, since its capitals may be
  // mere shouting.
  const capital = startsWithCapital(typed) && (/[a-z]/.test(typed) || AT_SENTENCE_START.test(before));
  return capital ? capitalised(said) : said;
};

/** A short word in capitals may be OK or TV; its neighbours tell whether it is shouted. */
function amongShouting(word: string, before: string, after: string): boolean {
  const shouted = (neighbour: string) => !ACRONYM.has(neighbour.replace(/['’]/g, ''));
  const previous = /\b([A-Z][A-Z'’]{3,})[ ,]+$/.exec(before)?.[1];
  if (previous) return shouted(previous);
  const next = /^[ ,]+([A-Z][A-Z'’]{3,})\b/.exec(after)?.[1];
  if (!next) return false;
  // A shouted word before is proof enough, but one after it counts only when the whole sentence
  // has no small letters.
  const sentence = `${before.split(END_BEFORE).pop()}${word}${after.split(END_AFTER)[0]}`;
  return !/[a-z\u0080-\uFFFF]/.test(sentence) && shouted(next);
}

function isAcronym(word: string, before: string, after: string): boolean {
  if (/['’]/.test(word)) return false;
  // From four letters on, only a listed word is an acronym; a shorter one is taken for an acronym
  // unless SHOUT or its neighbours speak against it.
  return word.length > 3 ? ACRONYM.has(word) : !SHOUT.has(word) && !amongShouting(word, before, after);
}

const sayCapitals: Rewrite = (word, before, after) => {
  if (isAcronym(word, before, after)) return word;
  const calm = word.toLowerCase();
  return /^i['’]/.test(calm) || AT_SENTENCE_START.test(before) ? capitalised(calm) : calm;
};

function oneLaugh(turn: TurnState): Rewrite {
  return (laugh) => {
    if (turn.laughed) return '';
    turn.laughed = true;
    return startsWithCapital(laugh) ? 'Haha' : 'haha';
  };
}

const calmMarks = (text: string): string =>
  text
    .replace(/[!?][!?1]+/g, (run) => (run.includes('?') ? '?' : '!'))
    .replace(/,{2,}/g, ',')
    .replace(/[,;:] *(?=[.!?])/g, '');

/**
 * A comma, semicolon or colon gets a blank after it except before a digit, so "8:30" stays whole.
 * Opening marks go, so ", sure", left over from a dropped "lol, sure", becomes "sure".
 */
const tidy = (text: string): string =>
  text
    .replace(/\s+/g, ' ')
    .replace(/ (?=[,.;:!?])/g, '')
    .replace(/[,;:](?=[^\s\d])/g, '$& ')
    .replace(/^[\s,.;:!?]+/, '')
    .replace(/([.!?])[,;:]+/g, '$1')
    .replace(/, ?(?=[.!?])/g, '')
    .trim();

/** Turns what one would type into what one would say. */
export function callStyle(
  typed: string | null | undefined,
  turn?: TurnState | null,
  options?: StyleOptions,
): string {
  const english = options?.english !== false;
  const inEnglish = (what: RegExp, to: Rewrite) => (text: string) =>
    english ? rewrite(text, what, to) : text;
  // The ellipsis step has to run before tidy, which removes the blank before the dots and with it
  // the sign for a comma. Without a turn, a new object limits the laughs of this text alone.
  const steps: ((text: string) => string)[] = [
    (text) => text.replace(/[\r\n]+|~+/g, ' '),
    (text) => text.replace(FACE, '$1'),
    (text) => rewrite(text, ELLIPSIS, sayEllipsis),
    calmMarks,
    inEnglish(ABBREVIATION, sayAbbreviation),
    (text) => rewrite(text, english ? LAUGH : LAUGH_ELSEWHERE, oneLaugh(turn ?? {})),
    inEnglish(CAPITAL_WORD, sayCapitals),
    tidy,
  ];
  return steps.reduce((text, step) => step(text), typed ?? '');
}
