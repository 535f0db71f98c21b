import { prompts } from '../sandbox/brain/prompts';
import { toRequest } from '../src/ai/providers/wire';
import { answerReader } from '../src/ai/request/answers';
import { buildBody } from '../src/ai/request/body';
import { prepare } from '../src/ai/request/plan';
import type { Conversation } from '../src/core/records/conversation';
import type { Settings } from '../src/core/records/settings-record';
import { session } from '../src/core/session';
import { buildContext } from '../src/game/prompt/gather/context';
import { buildMessages } from '../src/game/prompt/write/history';
import { dmSchema } from '../src/game/prompt/write/schema';
import { ME, manyTexts, OTHER } from '../tests/support/long-chat';
import { type Bench, compare, type Figure } from './figure';

const TEXTS = 300;
const REPLY_EVENTS = [100, 1000];

const PROVIDERS: Record<string, Settings> = {
  'OpenAI-style': { url: 'https://api.openai.com', model: 'gpt-4.1-mini', key: 'k' },
  Anthropic: { url: 'https://api.anthropic.com', model: 'claude-sonnet-5-5', key: 'k' },
  Gemini: { url: 'https://generativelanguage.googleapis.com', model: 'gemini-2.5-flash', key: 'k' },
  'Nimbla AI': { provider: 'cloud', url: 'http://localhost', model: 'nimbla-chat', key: 'k' },
};

/** A game and a brain that answer at once. The brain folds nothing away, so every text is in the request. */
function setScene(): Conversation {
  const conv: Conversation = {
    ids: [ME, OTHER],
    names: { [ME]: 'Mina Park', [OTHER]: 'Grace Park' },
    portraits: {},
    msgs: manyTexts(TEXTS).map((text) => ({ ...text, ai: text.from === OTHER })),
    unread: {},
    last: 0,
  };
  Object.assign(globalThis, {
    wf: { state: {}, cli: async () => ({}) },
    HalcyraPrompts: prompts,
    HalcyraChat: {
      context: (_id: number, done: (live: object) => void) => done({ now: 'You are at home.' }),
    },
    HalcyraMemory: { span: () => TEXTS },
    HalcyraVoice: { caseOf: () => 'lowercase', emojiOf: () => 'none' },
  });
  Object.assign(session, { ownerId: ME, ownerName: conv.names[ME] });
  Object.assign(session.clock, { hour: 19, minute: 5, dayNum: 5, day_of_week: 'Tuesday' });
  // As a save hands it over.
  return JSON.parse(JSON.stringify(conv));
}

async function building(conv: Conversation, name: string, cfg: Settings): Promise<Figure> {
  const build = async () => {
    const context = await buildContext(conv, OTHER, ME, null, cfg);
    const plan = prepare(cfg, buildMessages(conv, context, OTHER), {
      stream: true,
      schema: dmSchema(context),
    });
    return JSON.stringify(toRequest(plan.kind, cfg, buildBody(plan)).body);
  };
  const body: unknown = JSON.parse(await build());
  return compare(`Build a request of ${TEXTS} texts for ${name}`, build, 'JSON.stringify of its body', () =>
    JSON.stringify(body),
  );
}

/** The worst case: every event arrives by itself, and the text so far is asked for each time. */
function reading(count: number): Promise<Figure> {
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
  return compare(`Read a reply of ${count} events as it streams`, follow, 'JSON.parse of the events', parse);
}

export default {
  title: 'Asking the AI, in Node: context, messages, schema and wire format, without waiting for the game',
  async measure() {
    const conv = setScene();
    const figures = [];
    for (const [name, cfg] of Object.entries(PROVIDERS)) figures.push(await building(conv, name, cfg));
    for (const count of REPLY_EVENTS) figures.push(await reading(count));
    return figures;
  },
} satisfies Bench;
