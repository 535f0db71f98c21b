/*
 * Holds the table of AI services that addresses are matched against and that supplies their names,
 * default models and address hints. Two small builders make the rows with a fixed address, and two
 * rows without one serve as fallbacks. `serviceFor` and `kindForUrl` match a typed address against
 * each row's `url` as a prefix, so changing a `url` also changes which saved settings are
 * recognised.
 */
import type { WireKind } from '../../core/records/settings-record';
import { HOSTS } from './hosts';

/**
 * `kindOf` accepts a saved kind only if it is a key here. The `Record` type makes a new wire kind
 * fail to compile until it has a label.
 */
export const KINDS: Record<WireKind, string> = {
  openai: 'OpenAI-compatible',
  anthropic: 'Anthropic',
  gemini: 'Google Gemini',
};

/**
 * Pairs of id and label. `as const` keeps the ids literal, so `Service.group` accepts these and no
 * other string.
 */
export const GROUPS = [
  ['official', 'Official providers'],
  ['self', 'Self-hosted'],
  ['other', 'Other'],
] as const;

export interface Service {
  id: string;
  name: string;
  group: (typeof GROUPS)[number][0];
  kind: WireKind;
  /** Absent where the player types the address. */
  url?: string;
  /** Filled into the Model box. */
  model?: string;
  /** Runs on the player's own PC or network. */
  local?: boolean;
  /** An example for the empty address box. */
  hint?: string;
}

/**
 * The id doubles as the key into `HOSTS`. `path` stops short of the version, which the request
 * code adds: Groq's `/openai` becomes `/openai/v1/chat/completions`.
 */
function official(id: keyof typeof HOSTS, name: string, kind: WireKind, model: string, path = ''): Service {
  return { id, name, group: 'official', kind, url: `https://${HOSTS[id]}${path}`, model };
}

function localServer(id: string, name: string, port: number, model = ''): Service {
  return { id, name, group: 'self', kind: 'openai', url: `http://localhost:${port}/v1`, model, local: true };
}

/**
 * Without a `url` the search passes this row over, and `serviceFor` returns it for a home host
 * that no other row fits.
 */
export const SELF_HOSTED: Service = {
  id: 'selfhosted',
  name: 'Other self-hosted',
  group: 'self',
  kind: 'openai',
  local: true,
  hint: 'http://localhost:8000/v1',
};

export const OPENAI_COMPATIBLE: Service = {
  id: 'openai-compatible',
  name: 'OpenAI-compatible',
  group: 'other',
  kind: 'openai',
  hint: `https://${HOSTS.openai}`,
};

/** The order matters: every search takes the first row that fits, and the pickers list them so. */
export const SERVICES: readonly Service[] = [
  official('openai', 'OpenAI', 'openai', 'gpt-4.1-mini'),
  official('anthropic', 'Anthropic', 'anthropic', 'claude-sonnet-5-5'),
  official('gemini', 'Google Gemini', 'gemini', 'gemini-3.8-flash'),
  official('vertex', 'Google Vertex AI (API key)', 'gemini', 'gemini-2.5-flash'),
  official('openrouter', 'OpenRouter', 'openai', 'openai/gpt-4.1-mini', '/api'),
  official('deepseek', 'DeepSeek', 'openai', 'deepseek-flash'),
  official('groq', 'Groq', 'openai', 'llama-3.3-70b-versatile', '/openai'),
  official('mistral', 'Mistral', 'openai', 'mistral-small-latest'),
  official('xai', 'xAI', 'openai', 'grok-4.7'),
  official('together', 'Together', 'openai', 'openai/gpt-oss-120b'),
  localServer('ollama', 'Ollama', 11434, 'llama3.2'),
  localServer('lmstudio', 'LM Studio', 1234),
  localServer('koboldcpp', 'KoboldCpp', 5001),
  SELF_HOSTED,
  OPENAI_COMPATIBLE,
];
