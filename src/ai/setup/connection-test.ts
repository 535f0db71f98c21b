/*
 * Tries a provider's settings with one short chat message and reports the result in words a person
 * can act on. `testModel` notes the time and the target, then `sayHi` checks that the settings are
 * complete and sends the message through the same queue as other chats. Whatever the queue throws
 * is caught in `sayHi` and turned into a sentence by `failureWords`, which falls back on
 * `statusWords`. Nothing is kept between tests.
 */
import { cutAt } from '../../core/basics/text';
import type { WireKind } from '../../core/records/settings-record';
import type { ChatOptions } from '../chat-options';
import { type FailureHints, hintsOf } from '../failures/failure';
import { wholeSeconds } from '../failures/waits';
import { WHY_NO_URL } from '../failures/words';
import {
  baseUrl,
  hasModel,
  host,
  isCloud,
  isLocalHost,
  kindOf,
  type Provider,
  waitMs,
} from '../providers/providers';
import { queuedChat } from '../queue';

/**
 * `reply` is filled only when `ok` is true, and `why` only when it is false; the other one is an
 * empty string.
 */
interface Outcome {
  ok: boolean;
  reply: string;
  why: string;
  /** Only of a request that failed: 0 when no answer came. */
  status?: number;
}

interface TestResult extends Outcome {
  /** With the waits for a slot and the rate window. */
  ms: number;
  /** Where the test really went, and how it spoke. */
  host: string;
  /**
   * Empty when the settings have no URL, since there is then no wire kind to report.
   */
  kind: WireKind | '';
}

const TEST_MS = 30_000;
const TEST_ASK = 'Say hi in five words.';
const TEST_MAX_TOKENS = 40;
const REPLY_MAX = 160;

/**
 * Starts with a space because it is appended straight after a finished sentence.
 */
const LOCAL_ADVICE =
  ' A model on your PC can be slow the first time while it loads: raise Timeout (seconds) on this screen, then try again.';

const isKeyRefusal = (status?: number): boolean => status === 401 || status === 403;

function statusWords(status?: number): string {
  if (isKeyRefusal(status)) return 'Your AI provider did not accept the key.';
  switch (status) {
    case 404:
      return 'The provider does not know this address or model (HTTP 404). Check both.';
    case 400:
    case 422:
      return `The provider refused the test (HTTP ${status}). The model name may not be one it offers.`;
    case 429:
      return 'The provider says there are too many requests right now (HTTP 429). Try again in a moment.';
    default:
      return status ? `The provider answered HTTP ${status}.` : 'The test did not go through.';
  }
}

/**
 * The missing key is checked before `why`: a 401 may bring its own advice to check the key, which
 * would mislead someone who never entered one.
 */
function failureWords(cfg: Provider, { kind, status, why }: FailureHints): string {
  if (isKeyRefusal(status) && !isCloud(cfg) && !cfg?.key) {
    return 'The provider did not accept the request, and no key was sent. Add your API key.';
  }
  if (why) return why;
  const place = host(baseUrl(cfg));
  switch (kind) {
    case 'timeout': {
      const advice = isLocalHost(place) ? LOCAL_ADVICE : '';
      // The same `waitMs` call sets the timeout in `sayHi`, so the seconds named here match the
      // wait that really ran out.
      return `${place || 'The provider'} took too long to answer (over ${wholeSeconds(waitMs(cfg, TEST_MS))} seconds).${advice}`;
    }
    case 'network':
      return `Could not reach ${place || 'the provider'}. Check the address and your connection.`;
    // Such a failure can carry status 200, so it needs its own case; `statusWords` would only say
    // that the provider answered HTTP 200.
    case 'empty':
      return 'The model answered with nothing. A reasoning model may need more room than this short test gives it.';
    default:
      return statusWords(status);
  }
}

/**
 * An empty string means nothing is missing. The URL comes first, so the later checks can count on
 * `cfg` being there.
 */
function whatIsMissing(cfg: Provider): string {
  if (!cfg?.url) return WHY_NO_URL;
  if (!hasModel(cfg)) return 'Pick or type a model first.';
  return isCloud(cfg) && !cfg.key ? 'Nimbla AI needs a key first.' : '';
}

async function sayHi(cfg: Provider): Promise<Outcome> {
  const missing = whatIsMissing(cfg);
  if (missing) return { ok: false, reply: '', why: missing };
  // Streamed like a real answer, so a provider that refuses streaming fails here and not in a chat.
  const opts: ChatOptions = {
    tag: 'test',
    stream: true,
    maxTokens: TEST_MAX_TOKENS,
    timeout: waitMs(cfg, TEST_MS),
    atOnce: true,
  };
  try {
    const text = await queuedChat(cfg, [{ role: 'user', content: TEST_ASK }], opts);
    // Runs of blanks and line breaks become one space before the cut, so "  Hi  there.\nAll good.
    // " is shown as "Hi there. All good."
    return { ok: true, reply: cutAt(text.replace(/\s+/g, ' ').trim(), REPLY_MAX), why: '' };
  } catch (thrown) {
    const failure = hintsOf(thrown);
    return { ok: false, reply: '', why: failureWords(cfg, failure), status: failure.status ?? 0 };
  }
}

/** Tests a provider with one short message. Never rejects. */
export async function testModel(cfg: Provider): Promise<TestResult> {
  const startedAt = Date.now();
  const target = { host: host(baseUrl(cfg)), kind: cfg?.url ? kindOf(cfg) : '' } as const;
  // The parts are evaluated from left to right: `sayHi` is awaited before the clock is read again,
  // so `ms` must stay after it.
  return { ...(await sayHi(cfg)), ms: Date.now() - startedAt, ...target };
}
