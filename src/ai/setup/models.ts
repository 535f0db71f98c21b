/*
 * Asks a provider which models it offers and reduces the answer to a sorted list of chat model
 * names. `listModels` builds the request for the provider's wire kind, sends it once and hands any
 * HTTP answer to `readList`, which relies on `parseModels` for the names. Failures come back as a
 * `ModelList` with an error text, so callers look at `ok`. Vertex AI has its own path, because it
 * may refuse to list models for a key.
 */
import { asText, isRecord } from '../../core/basics/text';
import type { WireKind } from '../../core/records/settings-record';
import { withGoogleLine } from '../failures/google-error';
import { WHY_NO_URL } from '../failures/words';
import { jsonOf } from '../json';
import { clientHeaders, type HeaderSet, kindHeaders } from '../providers/headers';
import { apiUrl, baseUrl, host, isVertex, kindOf, type Provider } from '../providers/providers';
import { anthropicBase, geminiBase } from '../providers/wire';
import { type HttpAnswer, type HttpMaker, isSuccess, send } from '../request/http';

interface ModelList {
  ok: boolean;
  models: string[];
  /** Absent when no answer came. */
  status?: number;
  /** The player's words when it is not ok. */
  error?: string;
  /** The models are our own suggestions, not the provider's list. */
  suggested?: true;
}

const LIST_MS = 15_000;

/** Offered when Vertex AI gives no list for an API key; any other name can still be typed. */
const VERTEX_SUGGESTED = [
  'gemini-3.8-flash',
  'gemini-3.6-flash',
  'gemini-3.5-flash-lite',
  'gemini-3.1-flash-lite',
  'gemini-4-argon',
  'gemini-2.5-flash',
  'gemini-2.5-flash-lite',
  'gemini-2.5-pro',
];
const NO_VERTEX_LIST =
  'Vertex AI did not give a model list for this key. Type the model name (for example gemini-2.5-flash).';

const GEMINI_NOT_FOR_CHAT = /embedding|tts|image|live|transcribe|robotics|omni|vision-exp/i;
/**
 * Only `summary` has to match to the end; the others are prefixes. So `nimbla-tts-2` is dropped,
 * while a name such as `nimbla-summary-2` would stay.
 */
const NIMBLA_NOT_FOR_CHAT = /^nimbla-(summary$|stt|tts|auto|events)/;

export const modelsUrl = (cfg: Provider): string => apiUrl(cfg).replace(/\/chat\/completions$/i, '/models');

const vertexRoot = (cfg: Provider): string => baseUrl(cfg).replace(/(\/v1(beta1?)?)?(\/projects\/.*)?$/i, '');

/**
 * The `Record` type makes the compiler ask for an address when a wire kind is added. The page
 * sizes are large because only one page is ever requested.
 */
const LIST_URL: Record<WireKind, (cfg: Provider) => string> = {
  openai: modelsUrl,
  anthropic: (cfg) => `${anthropicBase(cfg)}/v1/models?limit=1000`,
  gemini: (cfg) =>
    isVertex(cfg)
      ? `${vertexRoot(cfg)}/v1beta1/publishers/google/models?pageSize=200`
      : `${geminiBase(cfg)}/v1beta/models?pageSize=1000`,
};

export function modelsRequest(cfg: Provider): { url: string; headers: HeaderSet } {
  const kind = kindOf(cfg);
  const url = LIST_URL[kind](cfg);
  // Client headers are spread last, so they win over a kind header of the same name.
  return { url, headers: { ...kindHeaders(kind, cfg), ...clientHeaders(url) } };
}

/**
 * Takes the first of `id`, `name` and `model` that is not empty. An empty result marks an entry to
 * drop, and `parseModels` filters it out.
 */
function plainId(entry: unknown): string {
  if (isRecord(entry)) return asText(entry.id || entry.name || entry.model || '');
  return typeof entry === 'string' ? entry : '';
}

/** Empty for anything but a Gemini chat model: Vertex lists other families and publishers too. */
function geminiChatId(entry: unknown): string {
  const { name, supportedGenerationMethods: methods } = isRecord(entry)
    ? entry
    : ({} as Record<string, unknown>);
  // Only a methods array can rule a model out; an entry without one passes.
  if (Array.isArray(methods) && !methods.includes('generateContent')) return '';
  // For example, `publishers/google/models/gemini-2.5-pro@001` loses its publisher path and then
  // its version, leaving `gemini-2.5-pro`.
  const id = plainId(entry)
    .replace(/^publishers\/.*?\/models\//, '')
    .replace(/@.*/s, '')
    .trim()
    .replace(/^models\//, '');
  // Looks at the raw `name`, since the publisher prefix is already gone from `id`.
  const foreign = asText(name).startsWith('publishers/') && !/^gemini/i.test(id);
  return foreign || GEMINI_NOT_FOR_CHAT.test(id) ? '' : id;
}

/**
 * Names that differ only in case compare as equal and keep the order they came in.
 */
function byLowerCase(a: string, b: string): number {
  const [first, second] = [a.toLowerCase(), b.toLowerCase()];
  return Number(first > second) - Number(first < second);
}

/** The chat models of a list, given as JSON text or already parsed; null when it holds no list. */
export function parseModels(body: unknown, kind?: WireKind): string[] | null {
  const value = typeof body === 'string' ? jsonOf(body) : body;
  const places = isRecord(value) ? [value.data, value.models, value.publisherModels] : [value];
  // The first array wins even if it is empty; a later place is then not looked at.
  const entries = places.find(Array.isArray);
  if (!entries) return null;
  const ids = entries.map(kind === 'gemini' ? geminiChatId : plainId);
  return [...new Set(ids)].filter((id) => id && !NIMBLA_NOT_FOR_CHAT.test(id)).sort(byLowerCase);
}

const noList = (error: string): ModelList => ({ ok: false, models: [], error });

function readList(kind: WireKind, vertex: boolean, { status, body }: HttpAnswer): ModelList {
  if (isSuccess(status)) {
    const models = parseModels(body, kind);
    // An empty Vertex list is treated as no list, so the player is told to type a name.
    if (models && (models.length > 0 || !vertex)) return { ok: true, models };
    return noList(vertex ? NO_VERTEX_LIST : 'Connected, but the provider sent no model list.');
  }
  const keyRefused = status === 401 || status === 403;
  // This refusal concerns the use of API keys for listing, not a wrong key, so it counts as a
  // success with suggestions.
  if (vertex && keyRefused && /CREDENTIALS_MISSING|API keys are not supported/i.test(body)) {
    // A copy, so a caller that changes its list leaves the constant alone.
    return { ok: true, models: [...VERTEX_SUGGESTED], suggested: true };
  }
  const words = keyRefused
    ? `The provider refused the key (HTTP ${status}).`
    : `The provider answered HTTP ${status}.`;
  // For Vertex the advice to type a name replaces the status words, whatever the failing status
  // was.
  return noList(withGoogleLine(vertex ? NO_VERTEX_LIST : words, body));
}

/** Never rejects. It is no AI request, so it takes neither a slot nor a place in the rate window. */
export async function listModels(cfg: Provider, make?: HttpMaker): Promise<ModelList> {
  if (!cfg?.url) return noList(WHY_NO_URL);
  const kind = kindOf(cfg);
  const vertex = kind === 'gemini' && isVertex(cfg);
  const place = host(baseUrl(cfg));
  const outcome = await send({ ...modelsRequest(cfg), timeoutMs: LIST_MS }, make);
  if (outcome.ended === 'answered') return { ...readList(kind, vertex, outcome), status: outcome.status };
  const words = {
    unstarted: 'Could not start the request.',
    network: `Could not reach ${place}.`,
    timeout: `${place} took too long to answer.`,
  };
  // The answered case has returned above, so `ended` can only be one of the three keys of `words`.
  return noList(words[outcome.ended]);
}
