/*
 * Puts the small traces of a reply into the chat and decides whether its texts can be tried again.
 * A reply can be taken back only if it began for one of the listed reasons, was no event and had
 * no lasting effect. closeTryAgain marks the shown texts when that fails, and reopenTryAgain lifts
 * the mark after an effect has dropped out. Both ask cannotBeTakenBack, so they follow the same
 * rule.
 */
import { pop } from '../../../chatkit/thread/bubbles/tapbacks';
import { render } from '../../../chrome/screens';
import { setRx } from '../../../conversations/texts';
import { saveGame } from '../../../core/host-env';
import { log } from '../../../core/log';
import { session } from '../../../core/session';
import { push, thoughtDue } from '../../store/records';
import type { Ending, Lasting } from '../state/ending';
import { newestAsked, type StartReason } from '../state/exchange';

const TRIABLE: readonly StartReason[] = ['send', 'queued', 'retry', 'reroll', 'check-back', 'resume'];

/** Why the Zoi texted first is told once, to a reply that really used it. */
export function markReasonTold({ conv, answered, attempt }: Ending): void {
  if (answered && attempt.outcome?.openedUsed && conv.opened) conv.opened.told = true;
}

export function showThought({ conv, responder, event, res, answered, seen }: Ending): void {
  // An event needs an answer for its thought to show; other exchanges need only to have been seen.
  if (!res.thought || !(event ? answered : seen)) return;
  if (thoughtDue(conv, responder)) push(conv, responder, 'thought', res.thought);
}

export function showTapback(end: Ending): void {
  const { react } = end.res;
  const text = newestAsked(end);
  if (!react || !end.seen || !text) return;
  setRx(text, end.responder, react);
  if (text.id) pop(text.id, end.responder === session.ownerId);
  log.info('dm', `AI reacted ${react}`, { conv: end.key });
}

function cannotBeTakenBack({ why, event, lasting, res }: Ending): boolean {
  // A reply to a plain send with nothing lasting gives false here. One entry such as 'an action'
  // makes the size 1 and closes it.
  const didSomething = lasting.size > 0 || typeof res.block === 'string' || res.call === true || res.save;
  return Boolean(event || !TRIABLE.includes(why) || didSomething);
}

export function closeTryAgain(end: Ending): void {
  if (!cannotBeTakenBack(end)) return;
  for (const text of end.shown) text.noReroll = true;
}

/** What might have lasted came to nothing. */
export function reopenTryAgain(end: Ending, lasting: Lasting): void {
  end.lasting.delete(lasting);
  // Another lasting effect may still be there, and then the texts stay closed.
  if (cannotBeTakenBack(end) || !end.inSameChat()) return;
  for (const text of end.shown) delete text.noReroll;
  saveGame();
  render();
}
