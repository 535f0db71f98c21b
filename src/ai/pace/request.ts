import { log } from '../../core/log';
import { services } from '../../core/services';
import { type FailureHints, hintsOf } from '../failures/failure';
import { setFailWhy } from '../failures/limits';
import { sameChoice } from '../providers/in-use';
import type { Exchange } from './exchange';
import type { Answer } from './hooks';
import { NO_RETRIES, retryPlan } from './retry-plan';

declare module '../../core/services' {
  interface Services {
    /** The account's sentence on why the maker's service refused the key; empty when it has none. */
    HalcyraKeyWhy(): Promise<string>;
  }
}

const KEY_WHY_MS = 6000;
const LOOK_MS = 1000;

type Asked<A> = { answer: A | null | undefined } | { failure: FailureHints };

/** Waits for the next attempt, which comes at once when the player chooses another provider. */
async function pause<A extends Answer>(exchange: Exchange<A>, ms: number): Promise<void> {
  const isSame = sameChoice();
  for (let left = ms; left > 0 && isSame(); left -= LOOK_MS) await exchange.wait(Math.min(left, LOOK_MS));
}

/** Asks until there is an answer or a failure that is not retried. Null when the exchange ended meanwhile. */
async function askWithRetries<A extends Answer>(exchange: Exchange<A>): Promise<Asked<A> | null> {
  const { hooks } = exchange;
  let tally = NO_RETRIES;
  for (let attempt = 1; !exchange.isOver(); attempt++) {
    const asked = await Promise.resolve(hooks.ask(attempt)).then<Asked<A>, Asked<A>>(
      (answer) => ({ answer }),
      (thrown) => ({ failure: hintsOf(thrown) }),
    );
    if ('answer' in asked) return asked;
    if (exchange.overtaken()) break;
    exchange.tell('stage', 'wait');
    const { retry, note } = retryPlan(asked.failure, tally, Boolean(hooks.optional));
    if (note) log[note.level](hooks.tag, `attempt ${attempt}${note.words}`);
    if (!retry) return asked;
    tally = retry.tally;
    await pause(exchange, retry.waitMs);
  }
  return null;
}

/** A rejection of `ask` is a failed attempt; a hook that throws outright is not worth another one. */
export function request<A extends Answer>(exchange: Exchange<A>): Promise<Asked<A> | null> {
  return askWithRetries(exchange).catch((thrown) => ({ failure: hintsOf(thrown) }));
}

async function keyWhy(): Promise<string | undefined> {
  try {
    return await services.HalcyraKeyWhy?.();
  } catch {
    return '';
  }
}

export async function giveUp<A extends Answer>(exchange: Exchange<A>, failure: FailureHints): Promise<void> {
  const { hooks } = exchange;
  const data = { error: failure.message };
  exchange.tell('typing', false);
  if (exchange.isOver()) return;
  if (failure.kind === 'setup') return exchange.end({ status: 'setup' });
  if (hooks.optional) {
    log.info(hooks.tag, 'a text started on its own could not be made; nothing is left waiting', data);
    return exchange.end({ status: 'unread' });
  }
  log.error(hooks.tag, 'giving up; showing "Not delivered"', data);
  setFailWhy(failure.why ?? '');
  if (failure.keyRefused && services.HalcyraKeyWhy) {
    const sentence = await Promise.race([keyWhy(), exchange.wait(KEY_WHY_MS)]);
    if (sentence && !exchange.isOver()) setFailWhy(sentence);
  }
  exchange.tell('receipt', 'failed');
  exchange.end(failure.guard ? { status: 'failed', guard: true } : { status: 'failed' });
}
