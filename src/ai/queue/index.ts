import { guarded, sleep } from '../../core/async';
import { errorText } from '../../core/basics/text';
import { log } from '../../core/log';
import { type ChatOptions, hasSideRole, tagOf } from '../chat-options';
import { type Failure, type FailureHints, hintsOf, isFailure, LEFT } from '../failures/failure';
import { wholeSeconds } from '../failures/waits';
import type { ChatMessage } from '../messages';
import { sameChoice } from '../providers/in-use';
import { baseUrl, host, isCloud, type Provider } from '../providers/providers';
import { sendChat } from '../request/request';
import { throughAlias } from './aliases';
import { noteStart, rateWait, resetRate } from './rate';
import { aiStats, freeSlot, queueForSlot, type Slots, slotsOf, takeFreeSlot, useShippedSlots } from './slots';

export { aiStats };

type Messages = readonly ChatMessage[];

const DECISION_WAIT_MS = [5000, 15_000, 45_000];
const DECISION_WAIT_MAX = 90_000;

/** For test runs: the shipped rate cap and slots, or neither. */
export function rateTest(on: boolean): void {
  resetRate(on);
  useShippedSlots(on);
}

/** An exception in our own code or a caller's becomes a failure like any other. */
function brokenRequest(verb: 'build' | 'start', opts: ChatOptions, error: unknown): Failure {
  const words = errorText(error);
  log.error(tagOf(opts), `request could not ${verb === 'build' ? 'be built' : 'start'}`, { error: words });
  return { kind: 'network', message: `could not ${verb} the request: ${words}` };
}

function safeChat(cfg: Provider, messages: Messages, opts: ChatOptions): Promise<string> {
  return sendChat(cfg, messages, opts).catch((thrown) => {
    throw isFailure(thrown) ? thrown : brokenRequest('build', opts, thrown);
  });
}

async function runInSlot(
  slots: Slots,
  cfg: Provider,
  messages: Messages,
  opts: ChatOptions,
): Promise<string> {
  try {
    if (isCloud(cfg)) noteStart();
    guarded(tagOf(opts), 'the onStart hook', () => opts.onStart?.());
    return await throughAlias(cfg, opts, (asked) => safeChat(cfg, messages, asked));
  } catch (thrown) {
    throw isFailure(thrown) ? thrown : brokenRequest('start', opts, thrown);
  } finally {
    freeSlot(slots);
  }
}

/** Every AI request waits here: first for the rate limit, then for a free slot of its host. With both free it starts at once. */
export async function queuedChat(cfg: Provider, messages: Messages, opts: ChatOptions): Promise<string> {
  const background = Boolean(opts.auto) || hasSideRole(opts);
  const waitMs = isCloud(cfg) ? rateWait(background) : 0;
  if (waitMs > 0) {
    log.debug(tagOf(opts), `at the rate limit: waiting ${wholeSeconds(waitMs)} s`, { behind: background });
    await sleep(waitMs);
    return queuedChat(cfg, messages, opts);
  }
  const slots = slotsOf(host(baseUrl(cfg)).toLowerCase());
  if (!takeFreeSlot(slots, opts.atOnce)) {
    const isSame = sameChoice();
    const slotFree = queueForSlot(slots, !background);
    log.debug(tagOf(opts), 'waiting for a free AI slot', aiStats());
    await slotFree;
    if (!isSame()) {
      freeSlot(slots);
      throw LEFT;
    }
  }
  return runInSlot(slots, cfg, messages, opts);
}

/** How long a refused decision waits before it is asked again; 0 when the failure stands. */
function decisionWait(failure: FailureHints, reasks: number): number {
  const usualMs = DECISION_WAIT_MS[reasks];
  if (failure.status !== 429 || failure.fatal || !usualMs) return 0;
  const waitMs = failure.waitMs || usualMs;
  return waitMs > DECISION_WAIT_MAX ? 0 : waitMs;
}

/** Decisions have no exchange walk to retry them. No slot is held while one waits. */
async function decisionChat(cfg: Provider, messages: Messages, opts: ChatOptions): Promise<string> {
  for (let reasks = 0; ; reasks++) {
    try {
      return await queuedChat(cfg, messages, opts);
    } catch (thrown) {
      const waitMs = decisionWait(hintsOf(thrown), reasks);
      if (!waitMs) throw thrown;
      const count = `try ${reasks + 1} of ${DECISION_WAIT_MS.length}`;
      log.info(tagOf(opts), `the server said to wait: asking again in ${wholeSeconds(waitMs)} s (${count})`);
      await sleep(waitMs);
    }
  }
}

/** Asks the AI that the settings name. Resolves with the reply text, or rejects with a `Failure`. */
export function chat(cfg: Provider, messages: Messages, opts?: ChatOptions | null): Promise<string> {
  return opts?.role === 'decision'
    ? decisionChat(cfg, messages, opts)
    : queuedChat(cfg, messages, opts ?? {});
}
