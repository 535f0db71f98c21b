import { log } from '../../core/log';
import type { WireKind } from '../../core/records/settings-record';
import { type ChatOptions, contentOf, type FitResult, hasSideRole, tagOf } from '../chat-options';
import type { ChatMessage } from '../messages';
import { cloudModel, isCloud, isNimblaAi, kindOf, type Provider } from '../providers/providers';
import { chatUrl, type SystemPlace } from '../providers/wire';
import { ctxCap, fitToBudget } from './budget';
import { type LadderStep, ladderStep, learned, thinks } from './thinking';

/** Everything that is settled about one request before it is sent. */
export interface Plan {
  cfg: Provider;
  opts: ChatOptions;
  tag: string;
  /** "request #7": how every log line of it begins. */
  label: string;
  startedAt: number;
  model: string;
  kind: WireKind;
  url: string;
  /** Holds copies of the caller's messages, cut to the model's budget. */
  fitted: FitResult;
  schema: { name: string; schema: object } | null;
  /** Null for a model that is not treated as thinking. */
  thinking: LadderStep | null;
  /** The messages go out as `alternatingMessages()`, with the system text there. */
  alternating: SystemPlace | null;
  /** The content guard may let a spoken reply out a sentence at a time; it holds any other whole. */
  bySentence: boolean;
}

let reqSeq = 0;

function modelFor(cfg: Provider, opts: ChatOptions): string {
  const asked = (opts.model || cfg?.model || '').trim();
  const model = cloudModel(cfg, asked);
  if (model !== asked)
    log.warn(tagOf(opts), `Nimbla AI is selected but the model was "${asked}"; using ${model}`);
  return model;
}

function schemaFor(cfg: Provider, { schema }: ChatOptions): Plan['schema'] {
  return isCloud(cfg) && schema?.schema ? { name: schema.name || 'reply', schema: schema.schema } : null;
}

export function prepare(cfg: Provider, messages: readonly ChatMessage[], opts: ChatOptions): Plan {
  const label = `request #${++reqSeq}`;
  const startedAt = Date.now();
  const model = modelFor(cfg, opts);
  const kind = kindOf(cfg);
  const copies = Array.from(messages, (message) => ({ role: message.role, content: contentOf(message) }));
  const schema = schemaFor(cfg, opts);
  // Summaries and decisions run on models of their own, with nothing to cut.
  const cap = hasSideRole(opts) ? 0 : ctxCap(cfg, model);
  return {
    cfg,
    opts,
    tag: tagOf(opts),
    label,
    startedAt,
    model,
    kind,
    url: chatUrl(kind, cfg, { model, stream: opts.stream }),
    fitted: fitToBudget(copies, cap, schema ? JSON.stringify(schema.schema).length : 0),
    schema,
    thinking: thinks(cfg, model) ? ladderStep(cfg, model, opts.effortStep) : null,
    alternating: (!isCloud(cfg) && learned.alternatingModels.get(model)) || null,
    bySentence: isNimblaAi(cfg) && opts.tag === 'call',
  };
}
