/*
 * Takes an admitted exchange from loading the AI settings to a running walk. `runExchange` ends
 * early if the chat's claim has changed or no AI address is set; otherwise it builds one
 * `Exchange`, which the walk's hooks share and update as texts arrive.
 */
import { BURST_MAX_MS, BURST_MS, run } from '../../ai/pace/walk';
import { dropWordless } from '../../chatkit/thread/rules/drafts';
import { render } from '../../chrome/screens';
import { blockedByMe } from '../../conversations/blocks';
import { textsOf } from '../../conversations/texts';
import { log } from '../../core/log';
import { loadAiConfig } from '../../core/settings';
import { firstTexts } from '../prompt/ports';
import type { DmReply } from '../prompt/reply/read-reply';
import { chatOf, releaseChat, startWalk } from '../store/chat-state';
import { showReceipt, showStage, showText, showTyping } from './answering';
import { ask } from './asking/ask';
import { draftPaced } from './asking/draft';
import { finish } from './finish';
import { phoneHold } from './phones';
import { rerollBack } from './reroll-back';
import {
  type Admitted,
  type Exchange,
  giveNotesBack,
  newExchange,
  noteNoAi,
  wasStopped,
} from './state/exchange';
import { dropped, registerWaiter, tell } from './state/waiter';

/** An older answer is never shown after a newer text, which it would make look answered. */
function superseded({ conv, sender, responder, why, requestMsgs }: Exchange): boolean {
  if (why !== 'unblock' && blockedByMe(conv, sender)) return true;
  // Messages are compared as objects, so a second text with the same words as a known one still
  // counts as new.
  const known = new Set(requestMsgs);
  // A text of the responder's that is not the AI's: the player swapped, and typed as them.
  return textsOf(conv.msgs).some(
    (text) => !known.has(text) && (text.from === sender || (text.from === responder && !text.ai)),
  );
}

function coverNewTexts(ex: Exchange): void {
  // The mark is exclusive: with 5 messages it becomes 5, and the covered texts are those at 0 to
  // 4.
  ex.upto = ex.conv.msgs.length;
}

/** The walk owns the timing; these hooks say what each of its steps means in a DM. */
function walk(ex: Exchange) {
  const justSent = ex.why === 'send';
  if (justSent) phoneHold(ex.sender, true);
  return run<DmReply>({
    tag: 'dm',
    quiet: justSent ? BURST_MS : 0,
    maxWait: BURST_MAX_MS,
    quick: ex.why === 'queued',
    optional: ex.why === 'proactive',
    // `startExchange` sets `again` when it finds the chat busy, so this is read afresh at each
    // call.
    hurry: () => Boolean(chatOf(ex.key).again),
    superseded: () => superseded(ex),
    absorbed: () => coverNewTexts(ex),
    gathered() {
      coverNewTexts(ex);
      log.info('dm', 'burst closed; asking the AI', { conv: ex.key });
      if (justSent) phoneHold(ex.sender, false);
    },
    ask: (attempt) => ask(ex, attempt),
    stage: (stage) => showStage(ex, stage),
    receipt: (state, reply) => showReceipt(ex, state, reply),
    typing: (on, pause) => showTyping(ex, on, pause),
    drafting: (text, ms) => draftPaced(ex.key, text, ms),
    text: (text) => showText(ex, text),
    finish: (result) => finish(ex, result),
    cancelled() {
      rerollBack(ex, { quiet: true });
      giveNotesBack(ex);
    },
  });
}

function giveUp(start: Admitted, why: 'dropped' | 'no AI'): void {
  if (start.why === 'proactive') firstTexts.proPicked(start.responder, null, 'dropped', start.sender);
  rerollBack(start, { quiet: true });
  tell(start.waiter, dropped(why));
}

function endWithoutAi(start: Admitted): void {
  releaseChat(start.key);
  giveUp(start, 'no AI');
  // An exchange with an event answers no text, so it leaves no note in the chat.
  if (start.event) return;
  log.warn('dm', 'no AI is set up; the texts stay unanswered', { conv: start.key });
  noteNoAi(start);
  render();
}

/** Runs an exchange that has passed the checks. Only for `startExchange`. */
export async function runExchange(admitted: Admitted): Promise<void> {
  const { conv, key, sender, responder, why } = admitted;
  dropWordless(conv.msgs);
  // Registered before the wait below, so that a stop during the loading can reach the waiter. The
  // wrapper passes on one outcome, so a later `giveUp` does not tell it twice.
  const start = { ...admitted, waiter: registerWaiter(key, admitted.waiter) };
  const cfg = await loadAiConfig();
  // The claim may belong to a newer exchange by now, so this path leaves it alone; `endWithoutAi`
  // still holds its own and releases it.
  if (wasStopped(start)) return giveUp(start, 'dropped');
  if (!cfg?.url) return endWithoutAi(start);
  // Built after the wait, so a text that came in during it is already part of `requestMsgs` and
  // `upto`.
  const ex = newExchange(start, cfg);
  log.info('dm', `exchange start (${why})`, { conv: key, sender, responder, prior: ex.prior });
  startWalk(key, walk(ex));
}
