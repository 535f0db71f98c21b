import type { WireKind } from '../../core/records/settings-record';
import { HOSTS } from '../providers/hosts';
import { addressHas, isCloud, kindOf, type Provider } from '../providers/providers';
import type { Effort } from '../providers/wire';

/** Thinking spends the token cap, so a cap sized for a short text gets this much on top. */
export const THINK_ROOM = 2500;

const THINK_STEMS = [
  '(o[1-9]|r1)(-|$)',
  'gpt-([5-9]|oss)',
  'deepseek-(reasoner|r1)',
  'qwq|qwen3|magistral|kimi-k2|minimax-m',
  'gemini-(2\\.5|3|4)',
  'grok-(3-mini|4)',
  'glm-4\\.[5-9]',
];
const THINK_NAME = new RegExp(`think|reason|(^|[/:_.-])(${THINK_STEMS.join('|')})`, 'i');
const O_SERIES = /(^|[/:_.-])o[1-9]/i;
const GPT_REASONING = /(^|[/:_.-])gpt-[5-9]/i;

/** What answers have taught us in this run, by model name. */
export const learned = {
  thinkers: new Set<string>(),
  /** The step of the effort ladder that the model's provider last accepted. */
  effortAt: new Map<string, number>(),
  /** Their provider refused `max_tokens` and asked for `max_completion_tokens`. */
  mctModels: new Set<string>(),
  /** Their chat template refused two texts in a row, or a system message after the first. */
  alternatingModels: new Set<string>(),
};

/** Thinking is off on the maker's service, and every current Anthropic model thinks unasked. */
export function thinks(cfg: Provider, model: string): boolean {
  if (!cfg || isCloud(cfg)) return false;
  return THINK_NAME.test(model) || learned.thinkers.has(model) || kindOf(cfg) === 'anthropic';
}

export const isOpenAIReasoning = (cfg: Provider, model: string): boolean =>
  addressHas(cfg, HOSTS.openai) && (O_SERIES.test(model) || GPT_REASONING.test(model));

function settingsToTry(kind: WireKind, model: string): Effort[] {
  if (kind === 'anthropic') return ['low'];
  if (kind === 'openai') return O_SERIES.test(model) ? ['low'] : ['minimal', 'low', 'none'];
  if (/gemini-[34]/i.test(model)) return [{ thinkingLevel: 'low' }];
  return /pro/i.test(model) ? [{ thinkingBudget: 128 }] : [{ thinkingBudget: 0 }, { thinkingBudget: 128 }];
}

/** The least-thinking settings to try in order. The last step sends none. */
const effortLadder = (kind: WireKind, model: string): (Effort | null)[] => [
  ...settingsToTry(kind, model),
  null,
];

export interface LadderStep {
  step: number;
  effort: Effort | null;
}

export function ladderStep(kind: WireKind, model: string, asked?: number): LadderStep {
  const ladder = effortLadder(kind, model);
  const step = Math.min(asked ?? learned.effortAt.get(model) ?? 0, ladder.length - 1);
  return { step, effort: ladder[step] ?? null };
}
