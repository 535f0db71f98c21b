import { guarded } from '../../core/async';
import { log } from '../../core/log';
import type { ChatOptions } from '../chat-options';
import type { Failure } from '../failures/failure';
import { WHY_LONG, WHY_NO_KEY, WHY_WAIT } from '../failures/words';
import type { ChatMessage } from '../messages';
import { whileInUse } from '../providers/in-use';
import { cloudKey, hasModel, isNimblaAi, onWaitlist, type Provider, waitMs } from '../providers/providers';
import { toRequest } from '../providers/wire';
import { answerReader } from './answers';
import { buildBody } from './body';
import { send } from './http';
import { judge, type Verdict } from './judge';
import { logRequest } from './log';
import { type Plan, prepare } from './plan';

const CHAT_WAIT_MS = 120_000;

function notSetUp({ cfg, model }: Plan): Failure | null {
  if (!cfg?.url) return { kind: 'setup', message: 'no API URL set' };
  return hasModel({ ...cfg, model }) ? null : { kind: 'setup', message: 'no model chosen' };
}

function noKey({ cfg, tag, label }: Plan): Failure | null {
  if (!isNimblaAi(cfg) || cloudKey(cfg)) return null;
  const waiting = onWaitlist(cfg);
  log.debug(tag, `${label} not sent: Nimbla AI has no key${waiting ? ' (waiting for a place)' : ''}`);
  const why = waiting ? WHY_WAIT : WHY_NO_KEY;
  return { kind: 'http', status: 401, message: 'no Nimbla key', why, fatal: true, noKey: true };
}

/** The caller hears of every cut, even one that was not enough: it folds the old texts into memory. */
function tooLong({ opts, tag, label, model, fitted }: Plan): Failure | null {
  const { steps, start, tokens, cap } = fitted;
  if (steps.length > 0) {
    const line = `${label} cut to fit ${model}: ~${start} tokens down to ~${tokens} (budget ${cap})`;
    log.info(tag, line, { steps: steps.join(', ') });
    guarded(tag, 'the onFit hook', () => opts.onFit?.(fitted));
  }
  if (!fitted.over) return null;
  log.error(tag, `${label} still too long for ${model} after cutting: ~${tokens} tokens (budget ${cap})`);
  return { kind: 'context', message: 'prompt too long', why: WHY_LONG, fatal: true };
}

async function askOnce(plan: Plan): Promise<Verdict> {
  const failure = notSetUp(plan) ?? noKey(plan) ?? tooLong(plan);
  if (failure) return { failure };
  logRequest(plan);

  const { cfg, opts, kind, tag } = plan;
  const reader = answerReader(kind);
  let ended = false;
  const onProgress = (body: string) => {
    if (!ended) guarded(tag, 'the onPartial hook', () => opts.onPartial?.(reader.textSoFar(body)));
  };
  const answer = send({
    ...toRequest(kind, cfg, buildBody(plan)),
    timeoutMs: opts.timeout || waitMs(cfg, CHAT_WAIT_MS),
    onProgress: opts.onPartial && onProgress,
  });
  // A test asks of whoever it names, in use or not.
  const outcome = await (opts.atOnce ? answer : whileInUse(cfg, answer));
  ended = true;
  return judge(plan, outcome, reader.whole);
}

/**
 * One AI request, from settings and messages to the reply text; it rejects with a `Failure`. It is never
 * aborted: a caller that no longer wants the outcome ignores it. Only the queue calls this.
 */
export async function sendChat(
  cfg: Provider,
  messages: readonly ChatMessage[],
  opts: ChatOptions,
): Promise<string> {
  const verdict = await askOnce(prepare(cfg, messages, opts));
  if ('failure' in verdict) throw verdict.failure;
  return 'text' in verdict ? verdict.text : sendChat(cfg, messages, { ...opts, ...verdict.again });
}
