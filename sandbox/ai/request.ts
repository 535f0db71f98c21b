import type { RequestRecord } from '../../src/ai/providers/wire';
import type { Schema } from './schema';

/** The body of a chat request, as the app sends it. */
export interface ChatRequest extends Omit<RequestRecord, 'metadata' | 'response_format'> {
  metadata?: { prompt_kind?: string; reroll?: unknown; young_zoi?: true };
  response_format?: { type: string; json_schema?: { name: string; strict?: boolean; schema: Schema } };
}

/** "initiate" is a text that a Zoi starts; "plain" is any request for a few words without JSON around them. */
export type RequestKind =
  'reply' | 'initiate' | 'unblock' | 'summary' | 'decision' | 'call' | 'warmup' | 'plain';

export function isChatRequest(body: unknown): body is ChatRequest {
  const messages: unknown = (body as Partial<ChatRequest> | null)?.messages;
  return Array.isArray(messages) && messages.every((message) => typeof message?.content === 'string');
}

export const schemaOf = (request: ChatRequest): Schema | undefined =>
  request.response_format?.json_schema?.schema;

export const systemText = ({ messages }: ChatRequest): string =>
  messages[0]?.role === 'system' ? messages[0].content : '';

const asksForTexts = (request: ChatRequest): boolean =>
  Boolean(schemaOf(request)?.properties?.texts) || systemText(request).includes('"texts"');

const endsInNudge = (request: ChatRequest): boolean => request.messages.at(-1)?.role === 'system';

const isLabelled = ({ metadata, model }: ChatRequest, promptKind: string, alias: string): boolean =>
  metadata?.prompt_kind === promptKind || model === alias;

/** Only the maker's service is sent labels and a schema, so each kind also has a sign in the prompt itself. */
const SIGNS: [RequestKind, (request: ChatRequest) => boolean][] = [
  ['warmup', (request) => request.max_tokens === 1],
  ['call', (request) => systemText(request).includes('This is a phone call')],
  ['summary', (request) => isLabelled(request, 'memory', 'nimbla-summary')],
  ['decision', (request) => isLabelled(request, 'decision', 'nimbla-events')],
  ['unblock', (request) => request.response_format?.json_schema?.name === 'dm_unblock'],
  ['unblock', (request) => endsInNudge(request) && systemText(request).includes('"unblock"')],
  ['initiate', (request) => asksForTexts(request) && endsInNudge(request)],
  ['reply', asksForTexts],
  ['decision', (request) => Boolean(schemaOf(request))],
  ['summary', (request) => /\bsummar/i.test(systemText(request))],
];

export const kindOf = (request: ChatRequest): RequestKind =>
  SIGNS.find(([, shows]) => shows(request))?.[0] ?? 'plain';
