import { hasLink } from '../links';
import { hasWords, type MaybeText, type Names, textOf, tidyBlanks } from '../words';
import { type Faces, facesFor, hasFace, tameFaces } from './faces/faces';
import { hahaTo, laughsOutsideLinks, lolToHaha } from './faces/laughs';
import { isExcited, isHeavy } from './faces/tone-words';
import { pickOf, type Random } from './random';
import { splitText } from './sentences';
import { typoCandidates, withTypo } from './typos';

/** Off, the texts stay as the model wrote them. */
export const CODE_HABITS: boolean = true;

/** The chance that a habit acts on a reply. A rate of 1 takes no draw. */
export const HABIT_RATE = {
  lmao: 0.6,
  haha: 1,
  dots: 0.6,
  caps: 0.5,
  smash: 0.45,
  face: 0.4,
  typofix: 0.35,
  typoleave: 0.3,
  triple: 1,
  runon: 1,
  noperiods: 1,
};

interface HabitOptions {
  habits?: readonly string[] | null;
  faces?: Faces;
  /** An upset Zoi keeps their full stops and adds nothing playful. */
  upset?: boolean;
  /** False for a language in which code cannot tell sad words from glad ones. */
  readable?: boolean;
  rnd?: Random | null;
  /** Words that a typo never touches. */
  names?: Names;
}

/** The Zoi at the keyboard, for one reply. */
interface Writer {
  has(habit: string): boolean;
  /** Takes a draw, so it is always a step's last condition. */
  chance(rate: number): boolean;
  rnd: Random;
  upset: boolean;
  faces: readonly string[];
  names: Names;
}

type Step = (texts: string[], writer: Writer) => string[];

const MAX_TEXTS = 3;
const SPLIT_MIN = 90;
const RUN_ON_MAX = 240;
const SHOUT_MAX = 40;
const SWAPPED_LAUGH_IS_LMAO = 0.5;
const ADDED_LAUGH_IS_LMAO = 0.6;
const SMASHES = ['asdfghjkl', 'AAAAAA', 'sdfkjsdf', 'AHHHH', 'akjsdhfk', 'skdjfhsk'];

const FINAL_STOP = /\.\s*$/;
const FINAL_STOP_AFTER_A_WORD = /(?<![.\d])\.\s*$/;
const FINAL_STOPS = /(?<![.!])[.!]+$/;

const endsIn = (text: string, mark: string): boolean => text.trimEnd().endsWith(mark);

const replaced = (texts: string[], at: number, ...newTexts: string[]): string[] =>
  texts.flatMap((text, i) => (i === at ? newTexts : text));

/** The last text with words, which takes whatever a habit adds. Never one with a link. */
function closingText(texts: string[]): { at: number; text: string } | null {
  const at = texts.map((text) => hasWords(text) && !hasLink(text)).lastIndexOf(true);
  const text = texts[at];
  return text === undefined ? null : { at, text };
}

const appended = (texts: string[], to: { at: number; text: string }, word: string): string[] =>
  replaced(texts, to.at, `${to.text.trimEnd()} ${word}`);

/** Each text leaves room for those after it, so a long first one cannot push the next out of the reply. */
function splitLong(texts: string[]): string[] {
  const placed: string[] = [];
  texts.forEach((text, at) => {
    const room = MAX_TEXTS - placed.length - (texts.length - 1 - at);
    placed.push(...(text.length >= SPLIT_MIN ? splitText(text, room) : [text]));
  });
  return placed;
}

function runOn(texts: string[]): string[] {
  if (texts.join(' ').length > RUN_ON_MAX || texts.some(hasLink)) return texts;
  const last = texts.length - 1;
  const clauses = texts.map((text, at) =>
    at === last || endsIn(text, '...') ? text : text.replace(FINAL_STOP, ''),
  );
  return [clauses.join(' ')];
}

const splitOrJoin: Step = (texts, { has }) => {
  if (has('triple') && texts.length < MAX_TEXTS) return splitLong(texts);
  return has('runon') ? runOn(texts) : texts;
};

const dropFullStops: Step = (texts, { has, upset }) =>
  has('noperiods') && !upset ? texts.map((text) => text.replace(FINAL_STOP_AFTER_A_WORD, '')) : texts;

const laughAsHaha: Step = (texts, { has }) => (has('haha') ? texts.map(lolToHaha) : texts);

const laughAsLmao: Step = (texts, { has, chance }) =>
  has('lmao')
    ? texts.map((text) => hahaTo(text, () => (chance(SWAPPED_LAUGH_IS_LMAO) ? 'lmao' : 'lol')))
    : texts;

const addLaugh: Step = (texts, { has, upset, chance }) => {
  const closing = closingText(texts);
  if (!has('lmao') || !closing || upset || texts.some(laughsOutsideLinks) || isHeavy(texts)) return texts;
  if (endsIn(closing.text, '?') || !chance(HABIT_RATE.lmao)) return texts;
  return appended(texts, closing, chance(ADDED_LAUGH_IS_LMAO) ? 'lmao' : 'lol');
};

const trailOff: Step = (texts, { has, chance }) => {
  const closing = closingText(texts);
  if (!has('dots') || !closing || endsIn(closing.text, '...') || endsIn(closing.text, '?')) return texts;
  if (!chance(HABIT_RATE.dots)) return texts;
  return replaced(texts, closing.at, `${closing.text.trimEnd().replace(FINAL_STOPS, '')}...`);
};

const shout: Step = (texts, { has, chance }) => {
  if (!has('caps') || !chance(HABIT_RATE.caps)) return texts;
  const loud = texts.findIndex(
    (text) => isExcited(text) && text.length <= SHOUT_MAX && !/\d/.test(text) && !hasLink(text),
  );
  return texts.map((text, at) => (at === loud ? text.toUpperCase() : text));
};

const smashKeys: Step = (texts, { has, chance, rnd }) => {
  if (!has('smash') || !chance(HABIT_RATE.smash)) return texts;
  const closing = closingText(texts);
  return closing ? appended(texts, closing, pickOf(SMASHES, rnd())) : texts;
};

const showExcitement: Step = (texts, writer) => {
  const excited = !writer.upset && texts.some(isExcited) && !isHeavy(texts);
  return excited ? smashKeys(shout(texts, writer), writer) : texts;
};

const usesFaces = ({ has }: Writer): boolean => has('emoticons') || has('kaomoji');

const holdFaces: Step = (texts, writer) => tameFaces(texts, usesFaces(writer), writer.faces);

const addFace: Step = (texts, writer) => {
  const { faces, upset, chance, rnd } = writer;
  if (!usesFaces(writer) || faces.length === 0 || upset || isHeavy(texts)) return texts;
  if (!chance(HABIT_RATE.face)) return texts;
  const closing = closingText(texts);
  if (!closing || texts.some(hasFace)) return texts;
  const fitting = facesFor(faces, closing.text);
  return fitting.length > 0 ? appended(texts, closing, pickOf(fitting, rnd())) : texts;
};

const makeTypo: Step = (texts, { has, chance, rnd, names }) => {
  const corrects = has('typofix');
  if (!corrects && !has('typoleave')) return texts;
  if (!chance(corrects ? HABIT_RATE.typofix : HABIT_RATE.typoleave)) return texts;
  const victim = texts.find((text) => typoCandidates(text, names).length > 0);
  if (victim === undefined) return texts;
  const { text, meant } = withTypo(victim, names, rnd());
  const at = texts.indexOf(victim);
  if (!corrects) return replaced(texts, at, text);
  return texts.length < MAX_TEXTS ? replaced(texts, at, text, `*${meant}`) : texts;
};

const tidy: Step = (texts) => texts.map(tidyBlanks).filter(Boolean);

/** The order of the steps, and of the draws in each, decides what a seed gives. */
const STEPS = [
  splitOrJoin,
  dropFullStops,
  laughAsHaha,
  laughAsLmao,
  addLaugh,
  trailOff,
  showExcitement,
  holdFaces,
  addFace,
  makeTypo,
  tidy,
];

/** What adds or exchanges words. It must know what the texts say, or it puts "lmao" after a death. */
const STEPS_THAT_READ = [laughAsHaha, laughAsLmao, addLaugh, showExcitement, addFace, makeTypo];

/** Gives a reply the Zoi's own way of texting. What is said, names and numbers never change. */
export function applyHabits(texts: readonly MaybeText[], options: HabitOptions = {}): string[] {
  const written = texts.map(textOf);
  const { habits, readable = true } = options;
  if (!CODE_HABITS || written.length === 0 || !habits?.length) return written;
  const rnd = options.rnd ?? Math.random;
  const writer: Writer = {
    has: (habit) => habits.includes(habit),
    chance: (rate) => rnd() < rate,
    rnd,
    upset: Boolean(options.upset),
    faces: options.faces ?? [],
    names: options.names,
  };
  const steps = readable ? STEPS : STEPS.filter((step) => !STEPS_THAT_READ.includes(step));
  return steps.reduce((shaped, step) => step(shaped, writer), written);
}
