/*
 * Carries one attempt at a reply from a gathered context to the model's raw text. request
 * completes the context, turns away a sleeping or blocking Zoi, and has replyText ask the model;
 * outcomeOf then packs the text with the parts of the context that reading the reply needs. The
 * exchange is shared state: its stage and draft change while the answer streams in, and each of
 * these steps first checks that it was not stopped.
 */
import type { ChatMessage } from '../../../ai/messages';
import { chat } from '../../../ai/queue';
import { historyText } from '../../../chatkit/model/history';
import { partialText } from '../../../chatkit/thread/rules/drafts';
import { guarded } from '../../../core/async';
import { isZoi } from '../../../core/basics/text';
import { log } from '../../../core/log';
import { isOn } from '../../../core/records/settings-record';
import { services } from '../../../core/services';
import type { Answered, RequestOutcome } from '../../prompt/reply/read-reply';
import type { ReplyContext } from '../../prompt/reply-context';
import { buildMessages } from '../../prompt/write/history';
import { dmSchema } from '../../prompt/write/schema';
import { markBlocked } from '../../social/undelivered';
import { foldChat } from '../../store/compact';
import { setAiStage } from '../../store/receipts';
import { coveredTexts, type Exchange, planReason, wasStopped } from '../state/exchange';
import { draftLive } from './draft';
import { type AskAgain, againIfCopied, againIfEmpty } from './second-asks';

const SAID_LATELY = 4;
const NOT_TO_COPY = 10;
const LEFT_ON_READ = '{"status":"read","texts":[]}';

/** The responder's last texts, as the model saw them in its history. */
const lastSaid = (ex: Exchange, count: number): string[] =>
  coveredTexts(ex)
    .filter(({ from, t }) => from === ex.responder && t)
    .slice(-count)
    .map(({ t }) => historyText(t) || t);

/**
 * Relies on ex.upto, ex.requestMsgs and ex.attempt being set for this attempt already. The context
 * is changed in place, before the messages or the schema are built from it.
 */
function completeContext(ex: Exchange, context: ReplyContext): void {
  const plan = planReason(ex);
  context.upto = ex.upto;
  context.history = ex.requestMsgs;
  context.reroll = ex.rr;
  context.proactive = ex.why === 'proactive';
  context.plan = plan !== null;
  context.initiate = plan ?? context.initiate;
  if (context.proactive) context.said = lastSaid(ex, SAID_LATELY);
  if (!ex.attempt.verdict) return;
  // Code has decided: the reply goes along with it, and has no action of its own.
  context.suggestNote = ex.attempt.verdict.line;
  context.canAct = false;
}

/**
 * Returns a new list with the note at the end of the last message. The list passed in stays as it
 * was, so it can be sent again.
 */
const withNote = (messages: ChatMessage[], note: string): ChatMessage[] =>
  messages.map((message, i) =>
    i === messages.length - 1 ? { ...message, content: `${message.content}\n\n${note}` } : message,
  );

function askAi(
  ex: Exchange,
  context: ReplyContext,
  attempt: number,
  messages: ChatMessage[],
): Promise<string> {
  // The stream can outlive the exchange: a callback that comes after a stop must not touch the
  // stage, the draft or the chat.
  const unlessStopped = (work: () => unknown) => {
    if (!wasStopped(ex)) guarded('dm', 'a step of the request', work);
  };
  return chat(ex.attempt.cfg, messages, {
    tag: 'dm',
    stream: true,
    attempt,
    logPrompt: attempt === 1,
    young: context.young,
    reroll: ex.rr?.n ?? 0,
    auto: context.proactive && !context.plan,
    schema: dmSchema(context),
    onStart: () => unlessStopped(() => setAiStage(ex, 'out')),
    onPartial: (raw) => unlessStopped(() => draftLive(ex.key, partialText(raw))),
    // The request was cut to the model's budget: with the old texts in memory, the next one fits whole.
    onFit: () => unlessStopped(() => foldChat(ex.conv, ex.attempt.cfg, true)),
  });
}

/** The model's raw reply, in at most three requests. */
async function replyText(ex: Exchange, context: ReplyContext, attempt: number): Promise<string> {
  // Only an explicit false skips the model; a missing turn goes on to ask. Texts the Zoi starts,
  // an unblock and events are exempt, as they answer nothing.
  if (context.turn?.answer === false && !context.initiate && !context.unblock && !ex.event) {
    log.info('dm', `left on read by code: ${context.turn.why ?? ''}`, { conv: ex.key });
    return LEFT_ON_READ;
  }
  // What a new reply is compared with: the last 10 texts of the Zoi and, on a reroll, the texts it
  // replaces.
  const earlier = [...lastSaid(ex, NOT_TO_COPY), ...(ex.rr?.texts ?? [])];
  const build = () => buildMessages(ex.conv, context, ex.responder);
  // The messages come as a function, so they are made only when a second ask really happens. If
  // that ask fails or the exchange was stopped, the result is an empty string; a failure of the
  // first request, in contrast, fails the attempt.
  const againWith =
    (messages: () => ChatMessage[]): AskAgain =>
    async (note) =>
      wasStopped(ex) ? '' : askAi(ex, context, attempt, withNote(messages(), note)).catch(() => '');

  const sent = build();
  const first = await askAi(ex, context, attempt, sent);
  const sameAgain = againWith(() => sent);
  // The check for copied texts is for answers only, and is skipped when the first reply is empty.
  const ordinary = ex.why !== 'proactive' && ex.why !== 'unblock';
  const varied = first && ordinary ? await againIfCopied(first, earlier, context.other, sameAgain) : first;
  // Builds the messages anew instead of reusing sent, since onFit may have folded old texts into
  // memory meanwhile.
  return againIfEmpty(varied, context, againWith(build));
}

function outcomeOf(text: string, context: ReplyContext): Answered {
  const { bond, canBlock, canCall, canAct, plead, codeRead, treatFact, actNote, turn, tier, moments } =
    context;
  // Empty parts are dropped before joining, so known has no blank lines from them. It is handed on
  // only for a text the Zoi starts.
  const known = [context.memory, context.gameMem, moments?.steady].filter(Boolean).join('\n');
  return {
    ...{ text, bond, canBlock, canCall, canAct, plead, codeRead, treatFact, actNote, turn, tier },
    nums: context.nums ?? {},
    openedUsed: Boolean(context.openedUsed),
    first: context.proactive ? { known, recent: Boolean(moments?.live) } : undefined,
  };
}

/** Asks the AI, unless the Zoi is asleep or has blocked the texter meanwhile. */
export async function request(ex: Exchange, context: ReplyContext, attempt: number): Promise<RequestOutcome> {
  const { conv, key, sender, responder, why, event } = ex;
  completeContext(ex, context);
  // Set before the early returns, so it is known for a sleeping Zoi too.
  ex.young = context.young;
  if (context.asleep) {
    log.info('dm', `asleep: ${event ? 'no text sent' : 'the texts wait unread until they wake'}`, {
      conv: key,
    });
    return { asleep: true };
  }
  // The block is read from the chat now, as it may have come while the context was gathered. An
  // unblock must pass, since there the block is the very subject.
  if (why !== 'unblock' && !event && conv.block?.by === responder) {
    log.info('block', 'blocked while the answer was on its way; nothing asked', { conv: key });
    // The result also says asleep, so a caller that tests only that flag treats it as no answer.
    markBlocked(conv, sender, responder, why);
    return { asleep: true, blocked: true };
  }
  if (context.canAct && isOn(ex.attempt.cfg, 'act') && isZoi(responder))
    services.HalcyraActions?.warm?.(responder);
  return outcomeOf(await replyText(ex, context, attempt), context);
}
