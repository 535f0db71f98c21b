/*
 * Turns a plan into the JSON fields of one chat request. The model, the messages and the stream
 * flag are set first, then small helpers each return just the fields they have a reason to send,
 * and the results are spread into one object. An empty result therefore leaves a field out
 * altogether, so the provider's own default applies.
 */
import { HOSTS } from '../providers/hosts';
import { addressHas, isCloud, isNimblaAi } from '../providers/providers';
import { AMPLE_MAX_TOKENS, alternatingMessages, type RequestRecord } from '../providers/wire';
import type { Plan } from './plan';
import { isOpenAIReasoning, learned, THINK_ROOM } from './thinking';

type Fields = Partial<RequestRecord>;

/** So that no request runs for minutes on the service. Others get no cap: a thinking model would spend it. */
const CLOUD_MAX_REPLY = 1024;
const CLOUD_MAX_SUMMARY = 2048;
const CLOUD_TEMPERATURE = { decision: 0.2, summary: 0.3 };

const ROLE_KINDS = { summary: 'memory', decision: 'decision' };
const PROMPT_KINDS = new Map([
  ['talk', 'talk'],
  ['dm', 'dm'],
  ['voice', 'voice'],
  ['call', 'call'],
  ['act', 'decision'],
  ['cloud', 'warmup'],
  ['test', 'test'],
]);

/**
 * A role wins over the tag, and a tag that is not in the map counts as "other".
 */
const promptKind = ({ tag, opts }: Plan): string =>
  (opts.role && ROLE_KINDS[opts.role]) || PROMPT_KINDS.get(tag) || 'other';

/** Several providers refuse to be asked for more. */
const MOST_TOKENS = 8192;

/** For a request whose caller names no cap; 0 sends none. */
function usualCap({ cfg, opts }: Plan): number {
  if (isCloud(cfg)) return opts.role === 'summary' ? CLOUD_MAX_SUMMARY : CLOUD_MAX_REPLY;
  // The thinking has used up whatever the provider allows by itself.
  return opts.cutRetry ? AMPLE_MAX_TOKENS : 0;
}

function replyCap(plan: Plan): Fields {
  const { cfg, opts, model, thinking } = plan;
  // A cap of 0 from the caller counts as none and falls through to the usual cap.
  const max_tokens = opts.maxTokens || usualCap(plan);
  if (!max_tokens) return {};
  if (!thinking) return { max_tokens };
  const room = THINK_ROOM * (opts.cutRetry ? 2 : 1);
  // The limit holds back the added room, never the caller's own number: a cap of 10,000 stays
  // 10,000, because the inner minimum gives at most 8192.
  const cap = Math.max(max_tokens, Math.min(max_tokens + room, MOST_TOKENS));
  return isOpenAIReasoning(cfg, model) ? { max_completion_tokens: cap } : { max_tokens: cap };
}

/**
 * The wire kind is checked before the shape of the effort, so an effort object goes out as
 * "thinking" only for the remaining kind.
 */
function leastThinking({ cfg, kind, thinking }: Plan): Fields {
  const effort = thinking?.effort;
  if (!effort) return {};
  if (kind === 'gemini') return { __thinking: effort };
  if (kind === 'anthropic') return { __effort: effort };
  if (typeof effort === 'object') return { thinking: effort };
  return addressHas(cfg, HOSTS.openrouter) ? { reasoning: { effort } } : { reasoning_effort: effort };
}

function capAndThinking(plan: Plan): Fields {
  const fields = { ...replyCap(plan), ...leastThinking(plan) };
  const { max_tokens, ...others } = fields;
  // Some models are known to want the other field name. If the reply cap already chose that name,
  // max_tokens is undefined here and the fields stay as they are.
  const renamed = max_tokens && plan.kind === 'openai' && learned.mctModels.has(plan.model);
  return renamed ? { ...others, max_completion_tokens: max_tokens } : fields;
}

/** Only for the maker's service, and never a chat text, a name, an id or the key. */
function metadata(plan: Plan): Fields {
  const { cfg, opts } = plan;
  if (!isNimblaAi(cfg)) return {};
  const prompt_kind = promptKind(plan);
  // Spreading a false or empty value adds no key, so a flag that is off is absent instead of being
  // sent as false.
  return {
    metadata: {
      ...(isCloud(cfg) && opts.young && { young_zoi: true }),
      ...(isCloud(cfg) && opts.reroll && { reroll: opts.reroll }),
      prompt_kind,
      spend_logs_metadata: { prompt_kind },
      ...(plan.bySentence && { release: 'sentence' }),
    },
  };
}

function temperature({ cfg, opts }: Plan): Fields {
  // The type check lets a temperature of 0 through, which a test for truth would drop.
  if (typeof opts.temperature === 'number') return { temperature: opts.temperature };
  return isCloud(cfg) && opts.role ? { temperature: CLOUD_TEMPERATURE[opts.role] } : {};
}

function responseFormat({ schema }: Plan): Fields {
  if (!schema) return {};
  const json_schema = { name: schema.name, strict: true, schema: schema.schema } as const;
  return { response_format: { type: 'json_schema', json_schema } };
}

export function buildBody(plan: Plan): RequestRecord {
  const stream = Boolean(plan.opts.stream);
  const { messages } = plan.fitted;
  // The messages are the fitted ones, already cut to the budget; alternation is applied after that
  // cut.
  return {
    model: plan.model,
    messages: plan.alternating ? alternatingMessages(plan.alternating, messages) : messages,
    stream,
    ...(stream && isCloud(plan.cfg) && { stream_options: { include_usage: true } }),
    ...capAndThinking(plan),
    ...metadata(plan),
    ...temperature(plan),
    ...responseFormat(plan),
  };
}
