import { jsonOf } from '../../ai/json';
import { CLOUD } from '../../ai/providers/cloud';
import { clientHeaders } from '../../ai/providers/headers';
import { type HttpMaker, send } from '../../ai/request/http';
import { fresh } from '../../core/async';
import { isRecord } from '../../core/basics/text';
import { type Answer, serviceStatus } from './rules/answers';

export const LINK_TIMEOUT_MS = 15_000;
const ACCOUNT_TIMEOUT_MS = 20_000;

const HOW = { answered: 'answered', timeout: 'timeout', network: 'error', unstarted: 'not sent' };

export interface Reply extends Answer {
  /** The body was a JSON object; any other reads as an empty one. */
  json: boolean;
  how: string;
}

interface Ask {
  key?: string;
  method?: 'POST';
  body?: object;
  timeoutMs?: number;
}

/** One request to the maker's service. It never rejects and is never retried. */
export async function askService(path: string, ask: Ask, make?: HttpMaker): Promise<Reply> {
  const { key, method, body, timeoutMs = ACCOUNT_TIMEOUT_MS } = ask;
  const url = CLOUD.url + path;
  const headers = {
    ...(key && { Authorization: `Bearer ${key}` }),
    ...(body && { 'Content-Type': 'application/json' }),
    ...clientHeaders(url),
  };
  const outcome = await send({ url, method, headers, body, timeoutMs }, make);
  const how = HOW[outcome.ended];
  if (outcome.ended !== 'answered') return { status: 0, body: {}, json: false, how };
  const parsed = jsonOf(outcome.body);
  const status = serviceStatus(outcome.status, outcome.body);
  return { status, body: isRecord(parsed) ? parsed : {}, json: isRecord(parsed), how };
}

/** Has at most one request in flight and one timer waiting. After `stop()` neither is heard of again. */
export function createPoller() {
  let generation = 0;
  let request: XMLHttpRequest | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function cancelTimer(): void {
    clearTimeout(timer);
    timer = undefined;
  }

  /** Gives a function that is true until the next `stop()`. */
  const running = () => fresh(() => [generation]);

  return {
    running,
    cancelTimer,
    asking: () => request !== null,
    planned: () => timer !== undefined,
    later(ms: number, work: () => unknown): void {
      cancelTimer();
      timer = setTimeout(() => {
        timer = undefined;
        work();
      }, ms);
    },
    /** Null when it was stopped meanwhile. */
    async ask(path: string, method?: 'POST'): Promise<Reply | null> {
      const current = running();
      const reply = await askService(path, { method, timeoutMs: LINK_TIMEOUT_MS }, () => {
        request = new XMLHttpRequest();
        return request;
      });
      if (!current()) return null;
      request = null;
      return reply;
    },
    stop(): void {
      generation++;
      cancelTimer();
      request?.abort();
      request = null;
    },
  };
}
