import type { PromptText } from '../../core/brain/prompts';
import { distinct, type Names } from '../words';
import { type CopyRule, similarRule } from './similar';
import { contentReader, wordsOf } from './stems';
import { faceTokens, wornFaces, wornWords } from './worn';

/** A text of the reply in which the model copies itself. */
interface CopyHit {
  text: string;
  rule: CopyRule | 'worn';
  /** The earlier text that it copies; empty for "worn". */
  said: string;
  /** For "worn": the worn words and faces that it uses. */
  words?: string[];
  faces?: string[];
}

/** A single overused word may be a coincidence. */
const MIN_WORN_WORDS = 2;

function copyOf(text: string, earlier: readonly string[], names: Names): CopyHit | null {
  // A word-for-word copy counts however short it is.
  const words = wordsOf(text).join(' ');
  if (words && earlier.some((said) => wordsOf(said).join(' ') === words))
    return { text, rule: 'same', said: text };
  for (const said of earlier) {
    const rule = similarRule(text, said, names);
    if (rule) return { text, rule, said };
  }
  return null;
}

interface CopyOptions {
  /** Also looks for worn words and faces. */
  worn?: boolean;
  /** False for a language whose little words code does not know: "ich" and "du" wear out in every chat. */
  readable?: boolean;
}

function wornFinder(
  earlier: readonly string[],
  names: Names,
  { readable = true }: CopyOptions,
): (text: string) => CopyHit | null {
  const worn = { words: readable ? wornWords(earlier, names) : [], faces: wornFaces(earlier) };
  const contentOf = contentReader(names);
  return (text) => {
    const used = contentOf(wordsOf(text)).filter((stem) => worn.words.includes(stem));
    const words = used.length >= MIN_WORN_WORDS ? used : [];
    const faces = faceTokens(text).filter((face) => worn.faces.includes(face));
    return words.length + faces.length > 0 ? { text, rule: 'worn', said: '', words, faces } : null;
  };
}

/** The reply's texts that repeat the Zoi's earlier ones, with at most one hit for each. */
export function nearCopies(
  texts: readonly string[],
  earlier: readonly string[],
  names?: Names,
  options?: CopyOptions | null,
): CopyHit[] {
  const wornIn = options?.worn ? wornFinder(earlier, names, options) : null;
  return texts.flatMap((text) => copyOf(text, earlier, names) ?? wornIn?.(text) ?? []);
}

/** The note that asks the model to say it another way. */
export function repeatNote(hits: readonly CopyHit[], T: PromptText): string {
  const said = distinct(hits.filter(({ rule }) => rule !== 'worn').map((hit) => `“${hit.said}”`));
  const words = distinct(hits.flatMap((hit) => hit.words ?? []));
  const faces = distinct(hits.flatMap((hit) => hit.faces ?? []));
  const lines = [
    said.length > 0 && T('reply.repeated', { said: said.join(' ; ') }),
    words.length > 0 && T('reply.worn', { words: words.join(', ') }),
    faces.length > 0 && T('reply.wornFaces', { faces: faces.join(' ') }),
  ];
  return lines.filter(Boolean).join('\n');
}

/** How bad a reply's hits are, for choosing between two tries. */
export const copyScore = (hits: readonly Pick<CopyHit, 'rule'>[]): number =>
  hits.reduce((score, { rule }) => score + (rule === 'same' ? 2 : 1), 0);
