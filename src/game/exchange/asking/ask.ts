import { hasModel } from '../../../ai/providers/providers';
import { nameIn } from '../../../conversations/names';
import { isZoi } from '../../../core/basics/text';
import type { Verdict } from '../../../core/brain/reply';
import { withinPlay } from '../../../core/clock';
import { services } from '../../../core/services';
import { loadAiConfig } from '../../../core/settings';
import { buildContext } from '../../prompt/gather/context';
import { type DmReply, readDmReply } from '../../prompt/reply/read-reply';
import type { ReplyContext } from '../../prompt/reply-context';
import { shortenFor } from '../../social/treat/fact';
import { setAgain } from '../../store/chat-state';
import { knownGone } from '../../town/world';
import {
  agreeOptions,
  askedNow,
  coveredTexts,
  type Exchange,
  giveNotesBack,
  newestAsked,
  type StartReason,
  wasStopped,
} from '../state/exchange';
import { stopTheDead } from '../stop';
import { request } from './request';

const PLAYER_ASKED: readonly StartReason[] = ['send', 'queued', 'retry', 'reroll'];
const SUGGESTION_RECENT = 10;
/** Longer than any read may take that the reply can do without. */
const CONTEXT_WITHIN_MS = 90_000;
const VERDICT_WITHIN_MS = 30_000;

/** Code decides whether the Zoi goes along with what the played Zoi suggests. A check that fails decides nothing. */
async function checkSuggestion(ex: Exchange): Promise<Verdict | null | undefined> {
  const { conv, key, sender, responder, why, event } = ex;
  if (event || !PLAYER_ASKED.includes(why) || sender !== ex.played || !isZoi(responder)) return null;
  return services.HalcyraChat?.suggestion?.({
    doer: responder,
    asker: sender,
    askerName: nameIn(conv, sender),
    texts: askedNow(ex),
    recent: coveredTexts(ex)
      .slice(-SUGGESTION_RECENT)
      .map(({ t }) => t),
    key: `dm:${key}:${newestAsked(ex)?.id ?? ''}`,
  });
}

/** The context takes the action note off the chat, so a later attempt gets it from here. */
function carryNote(ex: Exchange, context: ReplyContext): void {
  ex.noteHeld = context.actNote || ex.noteHeld;
  // A Try again's note is not held: when the try fails, it comes back with the old reply.
  context.actNote = ex.noteHeld || ex.rr?.note || '';
}

/** A treatment fact is stated once, so a later attempt gets it from here. */
function carryTreatment(ex: Exchange, context: ReplyContext): void {
  if (context.treatFact) ex.treatHeld = context.treatFact;
  if (context.treatFact || !ex.treatHeld || context.initiate) return;
  context.treatFact = ex.treatHeld;
  context.treatNote = ex.treatHeld.line;
  shortenFor(ex.treatHeld, context.turn);
}

/** An age that is never read must not close the chat: the attempt fails, and is made again. */
function gatherContext(ex: Exchange): Promise<ReplyContext> {
  const { conv, sender, responder, why, event, prior } = ex;
  const { cfg } = ex.attempt;
  const unblock = (why === 'unblock' && conv.block?.ask) || null;
  const gathering = buildContext(conv, responder, sender, prior, cfg, event, unblock).then((context) => {
    carryNote(ex, context);
    carryTreatment(ex, context);
    return context;
  });
  return withinPlay(CONTEXT_WITHIN_MS, gathering, () => {
    throw new Error('what the Zoi knows was never read to its end');
  });
}

async function awaitVerdict(ex: Exchange): Promise<void> {
  const verdict = await withinPlay(VERDICT_WITHIN_MS, Promise.resolve(ex.suggestion), () => null);
  if (verdict?.other) ex.attempt.forceAct = true;
  else if (verdict) ex.attempt.verdict = verdict;
}

/** The walk drops the answer of a stopped exchange; this one has asked nothing more and set nothing off. */
function abandon(ex: Exchange): DmReply {
  giveNotesBack(ex);
  return { status: 'skip', texts: [] };
}

/** One attempt, from the chat as it stands now to the reply as the Zoi sends it. */
export async function ask(ex: Exchange, attempt: number): Promise<DmReply> {
  const { conv, responder, why, event } = ex;
  // The player may have mended the AI since the last attempt, or still be setting up another one.
  const cfg = await loadAiConfig();
  ex.attempt = { cfg: cfg?.url && hasModel(cfg) ? { ...cfg } : ex.attempt.cfg };
  ex.upto = conv.msgs.length;
  ex.requestMsgs = [...conv.msgs];
  if (!event && why !== 'proactive' && why !== 'unblock') setAgain(ex.key, false);
  ex.suggestion ??= checkSuggestion(ex);

  const context = await gatherContext(ex);
  if (!context.asleep) await awaitVerdict(ex);
  // The start waits only a moment to hear who has died.
  if (knownGone(responder)) stopTheDead(responder);
  if (wasStopped(ex)) return abandon(ex);

  const outcome = await request(ex, context, attempt);
  if (wasStopped(ex)) return abandon(ex);
  if (!outcome.asleep) ex.attempt.outcome = outcome;
  const suggested = Boolean(ex.attempt.verdict);
  ex.attempt.reply = readDmReply(outcome, {
    ...ex,
    cfg: ex.attempt.cfg,
    suggested,
    asked: askedNow(ex),
    askOpts: agreeOptions(ex),
  });
  return ex.attempt.reply;
}
