import type { WireKind } from '../../core/records/settings-record';
import { contentOf } from '../chat-options';
import type { ChatMessage } from '../messages';
import { clientHeaders, type HeaderSet, kindHeaders } from './headers';
import { apiUrl, baseUrl, isVertex, kindOf, type Provider } from './providers';

/** A least-thinking setting: a word, or for DeepSeek and Gemini a record. */
export type Effort =
  'minimal' | 'low' | 'none' | { type: 'disabled' } | { thinkingLevel: 'low' } | { thinkingBudget: number };

/** The one form every chat request starts as. For the OpenAI-style kind it is the body itself. */
export interface RequestRecord {
  model: string;
  messages: readonly ChatMessage[];
  stream?: boolean;
  stream_options?: { include_usage: true };
  max_tokens?: number;
  max_completion_tokens?: number;
  reasoning?: { effort: Effort };
  reasoning_effort?: Effort;
  thinking?: Effort;
  temperature?: number;
  response_format?: { type: 'json_schema'; json_schema: { name: string; strict: true; schema: object } };
  metadata?: object;
  /** The thinking setting on its way to Anthropic, and to Gemini. */
  __effort?: Effort;
  __thinking?: Effort;
}

interface WireRequest {
  url: string;
  headers: HeaderSet;
  body: object;
}

interface Turn {
  role: 'user' | 'assistant';
  text: string;
}

/** Ample for any reply. Anthropic alone must always be given a cap. */
export const AMPLE_MAX_TOKENS = 4096;

/** Anthropic and Gemini take the system text apart, and turns that alternate and open with the user's. */
function turnsOf(messages: readonly ChatMessage[]): { system: string; turns: Turn[] } {
  const system: string[] = [];
  const turns: Turn[] = [];
  messages.forEach((message, index) => {
    const text = contentOf(message);
    const previous = turns[turns.length - 1];
    // A request that ended on the assistant's turn would be refused, or merely continued.
    const closingNudge = index === messages.length - 1 && text !== '' && previous?.role === 'assistant';
    const role = message.role === 'assistant' ? 'assistant' : 'user';
    if (message.role === 'system' && !closingNudge) system.push(text);
    else if (previous?.role === role) previous.text += `\n\n${text}`;
    else turns.push({ role, text });
  });
  if (turns[0]?.role !== 'user')
    turns.unshift({ role: 'user', text: turns[0] ? '(start of the chat)' : 'Hello.' });
  return { system: system.filter(Boolean).join('\n\n'), turns };
}

/** Where the system text goes for a model that takes only turns that alternate: before them, or into the first. */
export type SystemPlace = 'before' | 'inside';

export function alternatingMessages(place: SystemPlace, messages: readonly ChatMessage[]): ChatMessage[] {
  const { system, turns } = turnsOf(messages);
  const chat = turns.map(({ role, text }) => ({ role, content: text }));
  if (!system) return chat;
  if (place === 'before') return [{ role: 'system', content: system }, ...chat];
  const [first, ...others] = chat;
  return [{ role: 'user', content: `${system}\n\n${first?.content}` }, ...others];
}

const cachePoint = (text: string) => [{ type: 'text', text, cache_control: { type: 'ephemeral' } }];

function anthropicBody(record: RequestRecord): object {
  const { system, turns } = turnsOf(record.messages);
  const cached = turns
    .map((turn) => turn.role)
    .slice(0, -1)
    .lastIndexOf('assistant');
  return {
    model: record.model,
    max_tokens: record.max_tokens || AMPLE_MAX_TOKENS,
    stream: Boolean(record.stream),
    messages: turns.map(({ role, text }, index) => ({
      role,
      content: index === cached ? cachePoint(text) : text,
    })),
    ...(system && { system: cachePoint(system) }),
    ...(record.__effort && { output_config: { effort: record.__effort } }),
  };
}

function geminiBody(record: RequestRecord): object {
  const { system, turns } = turnsOf(record.messages);
  const generationConfig = {
    ...(record.max_tokens && { maxOutputTokens: record.max_tokens }),
    ...(record.response_format && { responseMimeType: 'application/json' }),
    ...(record.__thinking && { thinkingConfig: record.__thinking }),
  };
  return {
    contents: turns.map(({ role, text }) => ({
      role: role === 'assistant' ? 'model' : 'user',
      parts: [{ text }],
    })),
    ...(system && { systemInstruction: { parts: [{ text: system }] } }),
    ...(Object.keys(generationConfig).length > 0 && { generationConfig }),
  };
}

export const anthropicBase = (cfg: Provider): string => baseUrl(cfg).replace(/(\/v1)?(\/messages)?$/i, '');

export const geminiBase = (cfg: Provider): string => baseUrl(cfg).replace(/\/v1(beta)?(\/models.*)?$/i, '');

/** An address with a project and a location stays as typed; any other becomes the global one. */
function vertexBase(cfg: Provider): string {
  const base = baseUrl(cfg).replace(/\/publishers.*$/i, '');
  return /\/projects\/./i.test(base) ? base : `${base.replace(/\/v1(beta1?)?(\/.*)?$/i, '')}/v1`;
}

const geminiModel = (model: string): string => encodeURIComponent(model.trim().replace(/^models\//, ''));

type Target = Pick<RequestRecord, 'model' | 'stream'>;

function geminiUrl(cfg: Provider, { model, stream }: Target): string {
  const root = isVertex(cfg) ? `${vertexBase(cfg)}/publishers/google` : `${geminiBase(cfg)}/v1beta`;
  return `${root}/models/${geminiModel(model)}:${stream ? 'streamGenerateContent?alt=sse' : 'generateContent'}`;
}

const WIRES: Record<
  WireKind,
  { url(cfg: Provider, target: Target): string; body(record: RequestRecord): object }
> = {
  // A local server without a model's name answers with the model that it has loaded.
  openai: { url: apiUrl, body: ({ model, ...others }) => (model ? { model, ...others } : others) },
  anthropic: { url: (cfg) => `${anthropicBase(cfg)}/v1/messages`, body: anthropicBody },
  gemini: { url: geminiUrl, body: geminiBody },
};

export const chatUrl = (kind: WireKind, cfg: Provider, target: Target): string =>
  WIRES[kind].url(cfg, target);

export function toRequest(kind: WireKind, cfg: Provider, record: RequestRecord): WireRequest {
  const url = chatUrl(kind, cfg, record);
  const headers = { ...kindHeaders(kind, cfg), 'Content-Type': 'application/json', ...clientHeaders(url) };
  return { url, headers, body: WIRES[kind].body(record) };
}

/** Where a chat request really goes, for logs and screens. */
export function requestUrl(cfg: Provider, model?: string): string {
  return cfg?.url ? chatUrl(kindOf(cfg), cfg, { model: model || cfg.model || '{model}' }) : '';
}
