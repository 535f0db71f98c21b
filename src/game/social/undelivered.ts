/*
 * Closes a sender's waiting texts when the responder cannot get them: dead, in jail or blocking.
 * The exported functions do what is special to their case and share one last step, which sets the
 * receipt, clears the chat's marks, logs, saves and redraws.
 */
import { pickOf } from '../../chatkit/style/random';
import { render } from '../../chrome/screens';
import { convKey } from '../../conversations/pair';
import { GONE_REASONS } from '../../conversations/reasons';
import { endWaitingTexts } from '../../conversations/texts';
import { saveGame } from '../../core/host-env';
import { log } from '../../core/log';
import type { Conversation, EndReceipt } from '../../core/records/conversation';
import { extendHold } from './blocks/hold';
import { blockCheck } from './blocks/reconsider';

const LOG_LINES: Record<EndReceipt, [source: string, line: string]> = {
  gone: ['dm', 'texts not delivered: the other Zoi has died'],
  jailed: ['dm', 'texts not delivered: the other Zoi is in jail'],
  blocked: ['block', 'texts not delivered: blocked'],
};

/** `why` is for the log. */
function endTexts(end: EndReceipt, conv: Conversation, sender: string, responder: string, why: string): void {
  // The conversation is changed first, so that the save and the redraw below see the finished
  // state.
  endWaitingTexts(conv, sender, end);
  delete conv.wait;
  conv.unread[responder] = false;
  log.info(...LOG_LINES[end], { conv: convKey(sender, responder), why });
  saveGame();
  render();
}

export function markGone(conv: Conversation, sender: string, responder: string, why: string): void {
  // A reason that is already there stays, so later texts to the same Zoi do not draw a new one.
  conv.gone ||= pickOf(GONE_REASONS, Math.random());
  endTexts('gone', conv, sender, responder, why);
}

export function markJailed(conv: Conversation, sender: string, responder: string, why: string): void {
  endTexts('jailed', conv, sender, responder, why);
}

export function markBlocked(conv: Conversation, sender: string, responder: string, why: string): void {
  // Comes before `endTexts`, whose save would otherwise run ahead of the longer hold.
  extendHold(conv, responder);
  endTexts('blocked', conv, sender, responder, why);
  blockCheck(conv, { soon: true });
}
