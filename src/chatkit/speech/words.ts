import { withoutThinking } from '../../ai/inline-thinking';
import { isFace, isNoAction, OPENING_STAR } from '../../ai/reply/actions';
import { LETTER } from '../../core/basics/text';
import { pattern } from '../pattern';

const STRESS_MAX_WORDS = 3;
const STRESS_MAX_LENGTH = 40;
const ASIDE_MAX_WORDS = 12;

const PRONOUN = '(?:i|we|she|he|they)';
const STAGE_VERBS = `am 'm was were is are pick picks picked walk walks walking sit sits sitting stand stands
  standing look looks looking lean leans leaning grab grabs grabbing put puts putting take takes taking turn
  turns turning head heads heading step steps stepping run runs running answer answers answering pause pauses
  pausing laugh laughs laughing sigh sighs sighing smile smiles smiling nod nods nodding shrug shrugs shrugging
  glance glances glancing move moves moving hold holds holding check checks checking get gets getting`;
const STAGE_START = new RegExp(`^${PRONOUN}\\s+(?:${STAGE_VERBS.split(/\s+/).join('|')})\\b`, 'i');
const STAGE_SCENE =
  /\b(?:morning|afternoon|evening|tonight|o'?clock|\d{1,2}:\d{2}(?:\s*[ap]m)?|hallway|building|bedroom|kitchen|office|classroom|outside|inside|at (?:home|work|school))\b/i;
const HAS_PRONOUN = new RegExp(`\\b${PRONOUN}\\b`, 'i');

const STARRED = pattern('gu')`(?<!\*)${OPENING_STAR}\*?([^*]{1,600}?)\*{1,2}`;
const WORD_BEFORE = pattern('u')`${LETTER}[ \t,;:–—-]*$`;
const WORD_AFTER = pattern('u')`^[ \t]*${LETTER}`;

const countWords = (text: string): number => text.trim().split(/\s+/).length;

/** Whether a starred block is a stressed word or three inside a sentence, or a "not", and no action. */
export function keepStress(before: string, inner: string, after: string): boolean {
  if (!inner.trim() || /[\r\n]/.test(inner)) return false;
  if (countWords(inner) > STRESS_MAX_WORDS || inner.length > STRESS_MAX_LENGTH) return false;
  return isNoAction(inner) || (WORD_BEFORE.test(before) && WORD_AFTER.test(after));
}

/** Whether what stands in parentheses is a typed face, or tells what somebody does. Any other is an aside, which is said. */
export function stageDirection(inner: string): boolean {
  const words = inner.trim();
  if (isFace(words) || countWords(words) > ASIDE_MAX_WORDS || STAGE_START.test(words)) return true;
  return STAGE_SCENE.test(words) && HAS_PRONOUN.test(words);
}

/** What is said on a call: the text without its actions and stage directions. */
export function callWords(text: string | null | undefined): string {
  return withoutThinking(text)
    .replace(STARRED, (block, inner: string, at: number, whole: string) =>
      keepStress(whole.slice(0, at), inner, whole.slice(at + block.length)) ? inner : ' ',
    )
    .replace(/\*/g, '')
    .replace(/\(([^()]{1,600})\)/g, (pair, inner: string) => (stageDirection(inner) ? ' ' : pair));
}
