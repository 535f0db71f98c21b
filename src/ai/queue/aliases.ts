import { msSince } from '../../core/basics/numbers';
import { log } from '../../core/log';
import { type ChatOptions, tagOf } from '../chat-options';
import { MODEL_DENIED } from '../failures/explain-cloud';
import { type FailureHints, hintsOf } from '../failures/failure';
import { isCloud, type Provider } from '../providers/providers';

const AUTO_MODEL = 'nimbla-auto';
const EVENTS_MODEL = 'nimbla-events';
const SUMMARY_MODEL = 'nimbla-summary';
const REST_MINUTES = 10;

/** A model of the maker's service that takes one class of background work off the chat model. */
interface Alias {
  name: string;
  takes(opts: ChatOptions): boolean;
  /** The options changed to ask it, and those changed to ask the chat model in its place. */
  asks: ChatOptions;
  fallback?: ChatOptions;
  /** Log words when the failure is this model's fault; empty when the chat model would fail too. */
  trouble(failure: FailureHints): string;
  /** Its log lines name the model that stands in, and tell when it is tried again. */
  reported?: true;
}

const MODEL_MISSING = /model.{0,80}(not found|unavailable)|unknown model/is;

const refusedWith = ({ status = 0, message }: FailureHints, ...patterns: RegExp[]): boolean =>
  [400, 401, 403, 404].includes(status) && patterns.some((pattern) => pattern.test(message));

const noAccess = (failure: FailureHints): boolean => refusedWith(failure, MODEL_DENIED, MODEL_MISSING);

/** The first that takes a request, and is not resting, gets it. */
const ALIASES: readonly Alias[] = [
  {
    name: 'autonomy',
    takes: (opts) => Boolean(opts.auto) && !log.chatTextOn(),
    asks: { model: AUTO_MODEL },
    fallback: { auto: false },
    trouble: (failure) => (refusedWith(failure, /model|not allowed|not found/i) ? 'is not available' : ''),
  },
  {
    name: 'events',
    takes: (opts) => opts.role === 'decision' && !opts.auto,
    asks: { model: EVENTS_MODEL, stream: false },
    trouble(failure) {
      if (failure.gateway) return 'did not answer in time';
      return noAccess(failure) ? 'is not available' : '';
    },
  },
  {
    name: 'summary',
    takes: (opts) => opts.role === 'summary',
    asks: { model: SUMMARY_MODEL },
    // A guard block, a bad key or a used-up allowance is never sent again under another model.
    trouble: (failure) =>
      failure.guard || failure.noKey || (failure.fatal && !noAccess(failure)) ? '' : 'did not answer',
    reported: true,
  },
];

/** When each alias that rests failed. */
const failedAt = new Map<Alias, number>();

function rest(alias: Alias, trouble: string, cfg: Provider, tag: string): void {
  failedAt.set(alias, Date.now());
  const standIn = alias.reported ? ` (${cfg?.model || 'no model chosen'})` : '';
  const it = `the ${alias.name} model`;
  const outlook = `the chat model${standIn} does it, and ${it} is tried again in ${REST_MINUTES} min`;
  log.warn(tag, `${it} (${alias.asks.model}) ${trouble}; ${outlook}`);
}

/** Asks the alias of the request's class, if it has one, and falls back to the chat model at most once. */
export function throughAlias(
  cfg: Provider,
  opts: ChatOptions,
  ask: (opts: ChatOptions) => Promise<string>,
): Promise<string> {
  const rests = (row: Alias) => msSince(failedAt.get(row) ?? 0) < REST_MINUTES * 60_000;
  const alias = isCloud(cfg) && ALIASES.find((row) => row.takes(opts) && !rests(row));
  if (!alias) return ask(opts);
  const tag = tagOf(opts);
  if (failedAt.delete(alias) && alias.reported) log.info(tag, `trying the ${alias.name} model again`);
  return ask({ ...opts, ...alias.asks }).catch((thrown) => {
    const failure = hintsOf(thrown);
    const trouble = alias.trouble(failure);
    if (!trouble) throw thrown;
    rest(alias, `${trouble} (${failure.message})`, cfg, tag);
    return ask({ ...opts, ...alias.fallback });
  });
}
