/*
 * Carries out everything that follows once an exchange has a result. One Ending is built from the
 * exchange and its result, and a table of named steps works on it from top to bottom. The chat is
 * released and the waiter told first, then come the effects of the reply, then the owed reply, the
 * save and the start of the next exchange. Later steps read what earlier ones left on the Ending
 * or the conversation, such as a block, so moving a step can change the outcome.
 */
import { render } from '../../chrome/screens';
import { guarded } from '../../core/async';
import { saveGame } from '../../core/host-env';
import { services } from '../../core/services';
import { sharedCfg } from '../../core/settings';
import { firstTexts } from '../prompt/ports';
import { treatStatus } from '../social/treat/texts';
import { chatOf, releaseChat, setActHold, setAgain, setTyping } from '../store/chat-state';
import { foldChat, trimDm } from '../store/compact';
import { setAiStage } from '../store/receipts';
import { clearReplyDue } from './answering';
import { readPlans, startAction } from './effects/actions';
import { moveRelationship, moveThirdPerson, readTone } from './effects/bonds';
import { closeTryAgain, markReasonTold, showTapback, showThought } from './effects/chat';
import { giveResponderMood, giveSenderMood, setResponderOpinion, setSenderOpinion } from './effects/feelings';
import { block, putInGoodWord, ring, saveNamedNumber, saveSendersNumber } from './effects/people';
import { phoneHold } from './phones';
import { endTry } from './reroll-back';
import { type Ending, type ExchangeResult, newEnding } from './state/ending';
import { type Exchange, giveNotesBack, noteNoAi } from './state/exchange';
import { oweReply } from './state/owed';
import { tell } from './state/waiter';

const endedAs = ({ res }: Ending, ...statuses: ExchangeResult['status'][]) => statuses.includes(res.status);

function settleStages(end: Ending): void {
  clearReplyDue(end);
  // The next request covers the texts of one that was superseded.
  if (!endedAs(end, 'superseded')) setAiStage(end, 'answered');
}

function putPhonesAway({ key, sender, responder }: Ending): void {
  setTyping(key, false);
  phoneHold(sender, false);
  phoneHold(responder, false);
}

/**
 * After a reply, or a look by a Zoi who is awake, the notes count as used. A sleeping Zoi gives
 * them back whatever the status.
 */
function giveUnusedNotesBack(end: Ending): void {
  if (end.res.asleep || endedAs(end, 'failed', 'superseded', 'unread')) giveNotesBack(end);
}

/** After any other end an earlier owed reply stays, so that a check-back tries again. */
function recordOwedReply(end: Ending): void {
  const { conv, sender, responder, res } = end;
  // An exchange about an event neither clears nor records an owed reply.
  if (end.event) return;
  if (res.status === 'reply') delete conv.wait;
  if (res.status === 'setup') noteNoAi(end);
  if (res.status !== 'unread' && res.status !== 'read') return;
  // Guarded on its own, so that a failure here does not keep the owed reply from being recorded.
  guarded('treat', 'left on read', () => treatStatus(responder, sender, res.status));
  // The block step has run by now, so a reply that is blocked in this same ending is not owed
  // either.
  if (conv.block) return;
  // A look at a sleeping Zoi uses up no try.
  const tries = res.asleep ? Math.max(0, end.tries - 1) : end.tries;
  // With 2 tries on the ending, a sleeping Zoi is recorded with 1 and a waking one with 2. At 0 it
  // stays 0.
  oweReply(end, { status: res.status, tries, asleep: Boolean(res.asleep) });
}

function saveAndRedraw(): void {
  saveGame();
  render();
}

async function foldOldTexts(end: Ending): Promise<void> {
  if (!services.HalcyraMemory || endedAs(end, 'failed', 'setup', 'superseded')) return;
  // A fold that fails counts as nothing folded, and the trimming below still goes ahead.
  const folded = await foldChat(end.conv, sharedCfg(), false).catch(() => false);
  // The player may have moved to another chat state during the wait, and this ending must not trim
  // that one.
  if (!end.inSameChat()) return;
  if (trimDm(end.conv) > 0) saveAndRedraw();
  else if (folded) render();
}

function answerWaitingTexts(end: Ending): void {
  if (!chatOf(end.key).again || !end.inSameChat()) return;
  // Cleared before the start, so that a mark set while the queued exchange starts is not wiped.
  setAgain(end.key, false);
  end.startQueued();
}

/** The next answer should know how the action went, so it waits until that has played out. */
function startNext(end: Ending): void {
  const brain = services.HalcyraChat;
  const goOn = () => {
    // The action may end long after this step, when another save has been loaded. Its hold is then
    // left alone.
    if (!end.inSameLoad()) return;
    setActHold(end.key, false);
    answerWaitingTexts(end);
  };
  if (!end.acting || !brain?.afterAct) {
    answerWaitingTexts(end);
    return;
  }
  // Set before the call, because afterAct may report the end at once. Set afterwards, the hold
  // would stay on with nobody left to lift it.
  setActHold(end.key, true);
  try {
    brain.afterAct(end.acting, goOn);
  } catch (error) {
    // Without this the chat would stay on hold after a failure. The error goes on to the guard
    // around the step.
    goOn();
    throw error;
  }
}

/** What the end of an exchange does, in this order. */
const STEPS: Record<string, (end: Ending) => unknown> = {
  'release the chat': ({ key }) => releaseChat(key),
  // Nothing happens when the reading has counted it already.
  'count a dropped first text': ({ why, responder, sender }) =>
    why === 'proactive' && firstTexts.proPicked(responder, null, 'dropped', sender),
  'mark the reason as told': markReasonTold,
  'settle the AI stages': settleStages,
  'tell the waiter': ({ waiter, res, shown }) =>
    tell(waiter, { status: res.status, asleep: Boolean(res.asleep), shown: shown.length }),
  'put the phones away': putPhonesAway,
  'give the unused notes back': giveUnusedNotesBack,
  'show the thought': showThought,
  'show the tapback': showTapback,
  "give the responder's mood": giveResponderMood,
  'start the action': startAction,
  'read for a plan': readPlans,
  'save a named number': saveNamedNumber,
  "save the sender's number": saveSendersNumber,
  "set the responder's opinion": setResponderOpinion,
  'read the tone': readTone,
  'move the relationship': moveRelationship,
  'move the relationship with a third Zoi': moveThirdPerson,
  "give the sender's mood": giveSenderMood,
  "set the sender's opinion": setSenderOpinion,
  'put in a good word': putInGoodWord,
  block,
  ring,
  'close Try again': closeTryAgain,
  'record the owed reply': recordOwedReply,
  'end the Try again': (end) => endTry(end, typeof end.res.block === 'string'),
  'save the game': saveAndRedraw,
  'fold the old texts': foldOldTexts,
  'start the next exchange': startNext,
};

/** Once for each exchange that ran to an end. A step that fails is logged, and the next one runs all the same. */
export function finish(ex: Exchange, res: ExchangeResult): void {
  const end = newEnding(ex, res);
  // The entries come in the order written in STEPS, and the name goes along as the label for the
  // guard. Nothing is awaited: the folding runs up to its first wait, and the next exchange may
  // start before it is done.
  for (const [name, step] of Object.entries(STEPS)) guarded('dm', name, () => step(end));
}
