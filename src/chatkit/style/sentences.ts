import { matchesOf } from '../links';
import { pattern } from '../pattern';

const STOPS = /(?<![.!?])[.!?]+/;
const CLOSING_MARKS = /["')\]]*/;
const SENTENCE_OPENER = /[\p{L}"'(]/u;
/** "For example" and the like in other languages: their stop ends no sentence. */
export const ABBREVIATION_ABROAD =
  /(?<!\p{L})(?:[Zz]\.\s?B|[Dd]\.\s?h|u\.\s?a|[Pp]\.\s?ej|[Pp]\.\s?ex|[Тт]\.\s?е|т\.\s?д|bzw|usw|evtl|ggf|bijv|örn)/u;
const NUMBER_OR_ABBREVIATION = [/\d|\b(?:e\.g|i\.e|dr|mr|mrs|ms|st|vs)/, ABBREVIATION_ABROAD];
const SENTENCE_END = pattern(
  'giu',
)`(?<!${NUMBER_OR_ABBREVIATION})${STOPS}${CLOSING_MARKS}(?=\s+${SENTENCE_OPENER})`;

/** Where the text may be cut between two sentences. */
const sentenceCuts = (text: string): number[] => matchesOf(text, SENTENCE_END).map(({ end }) => end);

/** The text in at most `n` pieces of about equal length, cut only where a sentence ends. */
export function splitText(text: string, n: number): string[] {
  const cuts = sentenceCuts(text);
  const pieces = Math.min(n, cuts.length + 1);
  if (pieces < 2) return [text];
  const ideal = text.length / pieces;
  // Every later piece still needs a cut of its own.
  const cut = cuts
    .slice(0, cuts.length - (pieces - 2))
    .reduce((best, next) => (Math.abs(next - ideal) < Math.abs(best - ideal) ? next : best));
  return [text.slice(0, cut).trim(), ...splitText(text.slice(cut).trim(), pieces - 1)];
}
