import { HOSTS } from '../providers/hosts';
import { addressHas, isCloud, kindOf, type Provider } from '../providers/providers';
import type { Effort, SystemPlace } from '../providers/wire';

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
  /** Their provider refused two texts in a row or a system message after the first, or even any system text. */
  alternatingModels: new Map<string, SystemPlace>(),
};

/** Thinking is off on the maker's service. Every current model of Anthropic and DeepSeek thinks unasked. */
export function thinks(cfg: Provider, model: string): boolean {
  if (!cfg || isCloud(cfg)) return false;
  if (kindOf(cfg) === 'anthropic' || addressHas(cfg, HOSTS.deepseek)) return true;
  return THINK_NAME.test(model) || learned.thinkers.has(model);
}

export const isOpenAIReasoning = (cfg: Provider, model: string): boolean =>
  addressHas(cfg, HOSTS.openai) && (O_SERIES.test(model) || GPT_REASONING.test(model));

function openAiSettings(cfg: Provider, model: string): Effort[] {
  if (addressHas(cfg, HOSTS.deepseek)) return [{ type: 'disabled' }, 'low'];
  if (O_SERIES.test(model)) return ['low'];
  // Some servers ignore "none" for these, and they think more.
  return /gpt-oss/i.test(model) ? ['minimal', 'low', 'none'] : ['minimal', 'none', 'low'];
}

function settingsToTry(cfg: Provider, model: string): Effort[] {
  const kind = kindOf(cfg);
  if (kind === 'anthropic') return ['low'];
  if (kind === 'openai') return openAiSettings(cfg, model);
  if (/gemini-[34]/i.test(model)) return [{ thinkingLevel: 'low' }];
  return /pro/i.test(model) ? [{ thinkingBudget: 128 }] : [{ thinkingBudget: 0 }, { thinkingBudget: 128 }];
}

/** The least-thinking settings to try in order. The last step sends none. */
const effortLadder = (cfg: Provider, model: string): (Effort | null)[] => [
  ...settingsToTry(cfg, model),
  null,
];

export interface LadderStep {
  step: number;
  effort: Effort | null;
}

export function ladderStep(cfg: Provider, model: string, asked?: number): LadderStep {
  const ladder = effortLadder(cfg, model);
  const step = Math.min(asked ?? learned.effortAt.get(model) ?? 0, ladder.length - 1);
  return { step, effort: ladder[step] ?? null };
}
