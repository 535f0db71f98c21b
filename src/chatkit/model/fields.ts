import { pattern, wholeWords } from '../pattern';
import { unitOf } from '../style/random';

/** Off, every reply is asked for every field. */
export const CODE_FIELDS: boolean = true;
/** Off, every prompt gets every section. */
export const CODE_SECTIONS: boolean = true;

interface Burst {
  /** The texter's newest texts. */
  burst?: readonly string[] | null;
  /** False when they are in a language that code cannot read. */
  english?: boolean;
}

export interface FieldFacts extends Burst {
  /** The texter asked the Zoi to do something. */
  asked?: boolean;
  /** Somebody the Zoi knows is named. */
  named?: boolean;
  /** The Zoi has been told to tell the texter something. */
  telling?: boolean;
  tier?: string | null;
  /** Code itself is reading these texts for a block. */
  codeRead?: boolean;
  friendship?: number | null;
  hostileLately?: boolean;
  seed?: string;
  canAct?: boolean;
  canSave?: boolean;
  canCall?: boolean;
  canBlock?: boolean;
}

export interface SectionFacts extends Burst {
  together?: boolean;
  mayRomance?: boolean;
  /** Code has closed romance for the pair, and no word opens it. */
  romanceClosed?: boolean;
  outdoors?: boolean;
  birthdaySoon?: boolean;
  /** The Zoi has a partner or family, and the texter is not one of them. */
  family?: boolean;
}

export type ReplyFields = Record<
  'act' | 'save' | 'about' | 'texterMood' | 'call' | 'replyTo' | 'react' | 'block',
  boolean
>;

export type PromptSections = Record<'looks' | 'flirt' | 'weather' | 'birthday' | 'family', boolean>;

const CALL_CHANCE = new Map<FieldFacts['tier'], number>([
  ['partner', 0.35],
  ['romance', 0.35],
  ['best', 0.25],
  ['close', 0.25],
  ['family', 0.2],
  ['friend', 0.15],
]);
const CALL_CHANCE_ELSE = 0.08;
const REACT_CHANCE = 0.35;
const BLOCK_FRIENDSHIP = -10;

const PHONE_NUMBER = /\d{3}[-. )]\s?\d{3}[-. ]?\d{4}|\d{7,11}/;
const SAVE_WORDS = wholeWords([
  /numbers?|contacts?|digits|cell|save (?:me|my|it|this|his|her|their)/,
  /here'?s my|here is my|add me|(?:text|reach|call) me at/,
  PHONE_NUMBER,
]);
const LOOKS_WORDS = wholeWords([
  /wear|wearing|wore|outfit|dressed|dress|clothes|clothing|shoes|shirt|jacket|hoodie|jeans|skirt/,
  /look like|looking|looks|hair|haircut|make-?up|tattoo|glasses|style|selfie|pics?|picture|photo/,
  /hot|cute|pretty|handsome|gorgeous|beautiful|sexy/,
]);
const WEATHER_WORDS = wholeWords([
  /weather|rain|raining|rainy|snow|snowing|sunny|sun|sunshine|cloudy|clouds|storm|wind|windy/,
  /freezing|chilly|heat|heatwave|dust|fog|foggy|umbrella|outside|out there/,
]);
const BIRTHDAY_WORDS = wholeWords(/birthday|b-?day|born|turned \d+|how old/);
const HEARTS = /<3(?!\w)|❤|😘|😍/;
const FLIRTING = wholeWords([
  /flirt|flirting|date|dating|crush|kiss|kissing|hook ?up|xoxo|love you|luv u|ily|miss you/,
  /cute|cutie|hot|hottie|sexy|babe|baby|bae|honey|sweetheart|sweetie|darling/,
  /boyfriend|girlfriend|bf|gf|single|taken|married/,
]);
const FLIRT_WORDS = pattern('i')`${[FLIRTING, HEARTS]}`;

/** Texts in another language cannot be searched, so they count as mentioning everything. */
const mayMention = ({ burst, english }: Burst, words: RegExp): boolean =>
  english === false || words.test((burst ?? []).join(' '));

/** A model seldom fills the optional fields of a long prompt, so each is asked for only where it can matter. */
export function fieldsFor(facts: FieldFacts = {}): ReplyFields {
  const when = (matters: unknown) => !CODE_FIELDS || Boolean(matters);
  const roll = (name: string) => unitOf(`${facts.seed ?? ''}:${name}`);
  const soured = Number(facts.friendship) <= BLOCK_FRIENDSHIP || facts.hostileLately;
  return {
    act: Boolean(facts.canAct) && when(facts.english === false || facts.asked),
    save: Boolean(facts.canSave) && when(mayMention(facts, SAVE_WORDS)),
    about: when(facts.named),
    texterMood: when(facts.telling),
    call: Boolean(facts.canCall) && when(roll('call') < (CALL_CHANCE.get(facts.tier) ?? CALL_CHANCE_ELSE)),
    replyTo: when((facts.burst ?? []).length >= 2),
    react: when(roll('react') < REACT_CHANCE),
    block: Boolean(facts.canBlock) && when(!facts.codeRead && soured),
  };
}

/** Which of the prompt's optional sections this reply needs. */
export function sectionsFor(facts: SectionFacts = {}): PromptSections {
  const when = (matters: unknown) => !CODE_SECTIONS || facts.english === false || Boolean(matters);
  return {
    looks: when(facts.together || mayMention(facts, LOOKS_WORDS)),
    flirt: !facts.romanceClosed && when(facts.mayRomance || mayMention(facts, FLIRT_WORDS)),
    weather: when(facts.outdoors || mayMention(facts, WEATHER_WORDS)),
    birthday: when(facts.birthdaySoon || mayMention(facts, BIRTHDAY_WORDS)),
    family: when(facts.family),
  };
}
