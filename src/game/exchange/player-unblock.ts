/*
 * Lifts the played Zoi's block and may start an exchange in which the unblocked Zoi can speak.
 * What happens depends on the block record: one made by the played Zoi is lifted as a pair, while
 * one kept under "mine" is taken out of the other Zoi's block.
 */
import { firstName } from '../../conversations/names';
import { keyOf } from '../../conversations/pair';
import type { Conversation } from '../../core/conversation';
import { session } from '../../core/session';
import { sharedCfg } from '../../core/settings';
import { isOn } from '../../core/settings-record';
import { T } from '../prompt/prompt-text';
import { unblockPair, unblockSaid } from '../social/unblock';
import { chatOf } from '../store/chat-state';
import { getConv } from '../store/records';
import { tooYoung } from '../town/world';
import { startExchange } from './start';

const HOW = 'the player unblocked them';

/** The model decides whether the unblocked Zoi says anything at all. */
function letThemText(conv: Conversation, me: string, zoi: string): void {
  if (tooYoung(zoi) || !isOn(sharedCfg(), 'textFirst') || chatOf(keyOf(conv)).running) return;
  startExchange(conv, me, zoi, 'milestone', T('dm.event.unblocked', { other: firstName(conv, me) }));
}

/** Lifts the played Zoi's block on that Zoi. A block of theirs stays. */
export function playerUnblock(zoi: string): void {
  const conv = getConv(zoi);
  const block = conv?.block;
  if (!conv || !block) return;
  if (block.by === session.ownerId) {
    unblockPair(conv, HOW);
    // Only a chat with no block left gets a text.
    if (!conv.block) letThemText(conv, block.by, zoi);
  } else if (block.mine) {
    // The conversation gets a new record without "mine", so the other Zoi's block goes on with its
    // remaining fields.
    const { mine, ...theirs } = block;
    conv.block = theirs;
    unblockSaid(conv, mine, HOW);
  }
}
