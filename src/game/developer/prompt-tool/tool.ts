/** What the brain's knowledge test tool is given to work with. */
import { chat } from '../../../ai/queue';
import { parseReply } from '../../../ai/reply/parse';
import { shownName } from '../../../conversations/names';
import type { BuildRequest, KnowsTool } from '../../../core/brain/developer';
import { services } from '../../../core/services';
import { clock } from '../../../core/session';
import { age } from '../../autonomy/news/hooks';
import { newsModules } from '../../autonomy/news/modules';
import { convos } from '../../store/records';
import { refuse } from '../commands/table';
import { knowsBuild } from './build';

const SERVICE_MODEL = /^nimbla-[a-z0-9-]+$/;
const LAST_SHOWN = 600;
const SYSTEM_SHOWN = 16_000;

let tool: KnowsTool | undefined;

/** `all` gives the request as it would be sent, `from0` and `to0` a part of it when it is too long for one answer. */
async function showRequest(request: BuildRequest) {
  const { route, knows, missed, chars, messages } = await knowsBuild(request);
  return {
    route,
    knows,
    missed,
    chars,
    last: messages[messages.length - 1]?.content.slice(-LAST_SHOWN) ?? '',
    system: request.full ? messages[0]?.content.slice(0, SYSTEM_SHOWN) : undefined,
    messages: request.all ? messages.slice(request.from0, request.to0) : undefined,
    count: messages.length,
  };
}

/** Another of the service's models may be named, to tell a prompt problem from a model problem. */
async function askOnce(request: BuildRequest) {
  const { cfg, knows, young, missed, chars, messages, schema, route, maxTokens } = await knowsBuild(request);
  const { model = '', temperature } = request;
  const asked = SERVICE_MODEL.test(model) ? { ...cfg, model, cloud: { ...cfg.cloud, model } } : cfg;
  const text = await chat(asked, messages, {
    tag: 'dm',
    stream: true,
    attempt: 1,
    logPrompt: false,
    auto: false,
    young,
    temperature,
    ...(route === 'call' ? { maxTokens } : { schema }),
  });
  return { knows, missed, chars, text, parsed: parseReply(text) };
}

function chatCounts(): string {
  const all = Object.values(convos());
  return `${all.length}/${all.reduce((sum, { msgs }) => sum + msgs.length, 0)}`;
}

export function knowsTool(): KnowsTool {
  tool ??= services.HalcyraKnowsTest?.create({
    news: services.HalcyraNews,
    act: () => newsModules.newsAct,
    gossip: () => newsModules.gossip,
    chances: (services.HalcyraNewsAct as { chances?: unknown } | undefined)?.chances,
    age,
    clock: () => clock,
    nameOf: (id: string) => shownName(null, id),
    chats: chatCounts,
    build: showRequest,
    ask: askOnce,
  });
  return tool ?? refuse('the knowledge test tool is not loaded');
}
