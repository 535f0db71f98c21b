import { answerReader } from '../src/ai/answers';
import type { ChatMessage } from '../src/ai/chat-options';
import { buildBody } from '../src/ai/request-body';
import { prepare } from '../src/ai/request-plan';
import { toRequest } from '../src/ai/wire';
import type { Settings } from '../src/core/settings-record';
import { type Bench, type Figure, median } from './figure';

const TEXTS = 300;
const ROUNDS = 15;
const CALLS_A_ROUND = 20;

const PROVIDERS: Record<string, Settings> = {
  'OpenAI-style': { url: 'https://api.openai.com', model: 'gpt-4.1-mini', key: 'k' },
  Anthropic: { url: 'https://api.anthropic.com', model: 'claude-sonnet-5-5', key: 'k' },
  Gemini: { url: 'https://generativelanguage.googleapis.com', model: 'gemini-2.5-flash', key: 'k' },
  'Nimbla AI, cut to its budget': {
    provider: 'cloud',
    url: 'http://localhost',
    model: 'nimbla-chat',
    key: 'k',
  },
};

/** The work and its floor take turns, so that a busy machine slows both alike. */
function compare(what: string, work: () => unknown, floorName: string, floor: () => unknown): Figure {
  const time = (task: () => unknown): number => {
    const start = performance.now();
    for (let call = 0; call < CALLS_A_ROUND; call++) task();
    return ((performance.now() - start) * 1000) / CALLS_A_ROUND;
  };
  const rounds = Array.from({ length: ROUNDS }, () => ({ work: time(work), floor: time(floor) }));
  return {
    what,
    value: median(rounds.map((round) => round.work)),
    unit: 'µs',
    floor: { what: floorName, value: median(rounds.map((round) => round.floor)) },
  };
}

function fullChat(): ChatMessage[] {
  const texts = Array.from(
    { length: TEXTS },
    (_, index): ChatMessage => ({
      role: index % 2 ? 'user' : 'assistant',
      content: `[Tuesday 21:15] text ${index}: ${'did you hear what happened at the café? '.repeat(1 + (index % 4))}`,
    }),
  );
  return [{ role: 'system', content: 'You are Mina, texting a friend.\n\n'.repeat(200) }, ...texts];
}

function building([name, cfg]: [string, Settings]): Figure {
  const messages = fullChat();
  const build = () => {
    const plan = prepare(cfg, messages, { stream: true });
    return toRequest(plan.kind, cfg, buildBody(plan)).body;
  };
  const body: unknown = JSON.parse(JSON.stringify(build()));
  const what = `Build a request of ${TEXTS} texts (${name})`;
  return compare(
    what,
    () => JSON.stringify(build()),
    'JSON.stringify',
    () => JSON.stringify(body),
  );
}

/** The worst case: every event arrives by itself, and the text so far is asked for each time. */
function reading(count: number): Figure {
  const chunk = {
    id: 'chatcmpl-1',
    object: 'chat.completion.chunk',
    created: 1_800_000_000,
    model: 'gpt-4.1-mini',
  };
  const events = Array.from({ length: count }, (_, index) =>
    JSON.stringify({
      ...chunk,
      choices: [{ index: 0, delta: { content: ` word${index}` }, finish_reason: null }],
    }),
  );
  const body = `${events.map((event) => `data: ${event}\n\n`).join('')}data: [DONE]\n\n`;
  const arrivals = [...body.matchAll(/\n\n/g)].map((end) => body.slice(0, end.index + 2));
  const follow = () => {
    const reader = answerReader('openai');
    for (const soFar of arrivals) reader.textSoFar(soFar);
    return reader.whole(body);
  };
  const parse = () => events.map((event) => JSON.parse(event));
  return compare(`Read a reply of ${count} events as it streams`, follow, 'JSON.parse', parse);
}

const bench: Bench = async () => [...Object.entries(PROVIDERS).map(building), reading(100), reading(1000)];

export default bench;
