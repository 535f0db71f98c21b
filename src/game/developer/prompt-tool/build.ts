/** Builds the very request that a Zoi would answer with, on a copy of the chat. Nothing is saved. */
import type { ChatMessage } from '../../../ai/messages';
import { historyText } from '../../../chatkit/model/history';
import { nameIn } from '../../../conversations/names';
import { emptyChat } from '../../../conversations/records';
import { isZoi } from '../../../core/basics/text';
import type { BuildRequest, TalkRequest } from '../../../core/brain/developer';
import { nowLabel } from '../../../core/clock';
import type { Conversation } from '../../../core/records/conversation';
import { services } from '../../../core/services';
import { clock, firstNameIn, session } from '../../../core/session';
import { loadAiConfig } from '../../../core/settings';
import { drawProStyle } from '../../autonomy/first-texts/start';
import { textsBy, wordsOf } from '../../prompt/chat-texts';
import { buildContext } from '../../prompt/gather/context';
import type { ReplyContext } from '../../prompt/reply-context';
import { callMessages } from '../../prompt/write/call-lines';
import { buildMessages } from '../../prompt/write/history';
import { dmSchema } from '../../prompt/write/schema';
import { getConv } from '../../store/records';
import { tooYoung } from '../../town/world';
import { refuse } from '../commands/table';
import { knowsEdit } from './edit';

/**
 * Turns a developer's request into the messages for the model. A talk request goes to the chat
 * service's own probe; any other is built here for two Ruza, where the chat is copied, the event
 * is worded, the context is gathered and either the text or the call writer makes the messages.
 * Both ways meet in `knowsBuild`, which applies the edits last, so `chars` measures the messages
 * after cuts and swaps.
 */
const OWN_TEXTS = 4;

type Built = TalkRequest & { route: string };

function chatCopy(from: string, to: string, { lines = [] }: BuildRequest): Conversation {
  // The trip through JSON makes a deep copy, so the names and lines added below never reach the
  // stored conversation.
  const copy: Conversation = JSON.parse(JSON.stringify(getConv(to, false, from) ?? emptyChat(from, to)));
  for (const id of [from, to]) copy.names[id] ||= session.nameCache[id] || nameIn(null, id);
  const [time, day] = [nowLabel(), clock.dayNum ?? undefined];
  lines.forEach((line, at) => {
    // A line without a sender is taken as the reader's, which gives `from` something to answer.
    copy.msgs.push({ k: 'text', id: `kt${at}`, from: String(line.from ?? to), t: line.text, time, day });
  });
  return copy;
}

function eventOf({ route, reason, lines = [] }: BuildRequest, readersName: string): string {
  if (route === 'initiate' || route === 'plan') {
    if (!reason) refuse(`route ${route} needs a reason: what happened, or the plan`);
    return route === 'plan' ? `PLAN: ${reason}` : reason;
  }
  // A call gets its reason later, through `callMessages`. Where there are lines to answer, the
  // event stays empty and a given `reason` is not used.
  if (route === 'call' || lines.length > 0) return '';
  return reason || `You feel like saying hi to ${firstNameIn(readersName)}.`;
}

function textMessages(
  copy: Conversation,
  ctx: ReplyContext,
  from: string,
  request: BuildRequest,
): ChatMessage[] {
  const plan = request.route === 'plan';
  // Worked out before `initiate` is changed below. It holds when the Zoi writes unprompted, plans
  // included, but not on the `initiate` route.
  const proactive = ctx.initiate !== '' && request.route !== 'initiate';
  Object.assign(ctx, { upto: copy.msgs.length, history: copy.msgs, proactive, plan });
  // The context was gathered with the `PLAN: ` prefix; from here on the bare reason stands in its
  // place.
  if (plan) ctx.initiate = request.reason ?? '';
  if (proactive) {
    // The writer's last four texts that are not empty. One that `historyText` turns into nothing
    // is kept in its raw form.
    const own = wordsOf(textsBy(copy.msgs, from)).filter(Boolean).slice(-OWN_TEXTS);
    ctx.said = own.map((text) => historyText(text) || text);
  }
  return buildMessages(copy, ctx, from);
}

async function buildForRuza(request: BuildRequest): Promise<Built> {
  const [from, to] = [String(request.from), String(request.to)];
  // Pairs that cannot write to each other are refused before the settings are loaded or any
  // context is gathered.
  if (!isZoi(from) || !isZoi(to) || from === to) refuse('two Ruza');
  if (tooYoung(from) || tooYoung(to)) refuse('too young for a phone');
  const cfg = await loadAiConfig();
  if (!cfg?.url) refuse('no AI set up');
  const copy = chatCopy(from, to, request);
  const event = eventOf(request, nameIn(copy, to));
  // Only for texts that the Zoi sends unprompted: calls and answers have an empty event and skip
  // it, as does the `initiate` route.
  if (event && request.route !== 'initiate') drawProStyle();
  const ctx = await buildContext(copy, from, to, null, cfg, event, null, {
    knows: true,
    treat: request.treat,
  });
  const { knows, young } = ctx;
  if (request.route !== 'call') {
    const messages = textMessages(copy, ctx, from, request);
    return { cfg, knows, young, route: 'dm', messages, schema: dmSchema(ctx) };
  }
  // Seen from the writer: its own lines are `zoi`, all others `me`. A line without a sender
  // becomes `me`, which agrees with the default in `chatCopy`.
  const spoken = request.lines?.map((line) => ({
    r: String(line.from) === from ? 'zoi' : 'me',
    t: line.text,
  }));
  // A call's direction is told as the played Zoi has it: "in" when the writer rang.
  const direction = request.dir === 'out' ? 'in' : 'out';
  const { messages, maxTokens } = callMessages(copy, ctx, from, spoken ?? [], direction, request.reason);
  return { cfg, knows, young, route: 'call', messages, maxTokens };
}

async function buildForTalk(request: BuildRequest): Promise<Built> {
  const built = await (services.HalcyraChat?.talkProbe?.(request) ?? refuse('not in this copy'));
  // The probe's own route wins if it names one. `askOnce` later reads the route to choose between
  // a token limit and a schema.
  return { ...built, route: built.route || 'talk' };
}

export async function knowsBuild(request: BuildRequest) {
  const built = await (request.talk || request.route === 'talk' ? buildForTalk : buildForRuza)(request);
  const { messages, missed } = knowsEdit(built.messages, request);
  const chars = messages.reduce((sum, { content }) => sum + content.length, 0);
  return { ...built, messages, missed, chars };
}
