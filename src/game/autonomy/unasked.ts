import type { Conversation } from '../../core/records/conversation';
import { startExchange } from '../exchange/start';
import type { StartReason } from '../exchange/state/exchange';
import type { ExchangeOutcome } from '../store/chat-state';
import { getConv } from '../store/records';

/** Stands for the played Zoi in a reason while their name is unread. */
export const YOUR_FRIEND = 'your friend';

/** The chat of the two, made if need be, with their names brought up to date. */
export function chatFor(me: string, other: string, names: Record<string, string>): Conversation {
  const conv = getConv(other, true, me);
  if (!conv) throw new Error('a chat needs two Ruza');
  Object.assign(conv.names, names);
  return conv;
}

/** Has `writer` text `me` because of `event`, and gives how that ended. It never waits behind another exchange. */
export const textUnasked = (
  conv: Conversation,
  me: string,
  writer: string,
  why: StartReason,
  event: string,
) => new Promise<ExchangeOutcome>((ended) => startExchange(conv, me, writer, why, event, ended));
