/*
 * Lets the player block a Zoi in the name of the played one, and lift that block again. Both ways
 * work on the block record of the conversation: "by" names who blocked, and "mine" holds the
 * played Zoi's own block while the other one's stands. Blocking also ends what is under way
 * between the two, and lifting may start an exchange in which the other Zoi speaks.
 */
import { firstName } from '../../conversations/names';
import { keyOf } from '../../conversations/pair';
import { guarded } from '../../core/async';
import { errorText } from '../../core/basics/text';
import { saveGame } from '../../core/host-env';
import { log } from '../../core/log';
import type { Conversation } from '../../core/records/conversation';
import { isOn } from '../../core/records/settings-record';
import { services } from '../../core/services';
import { session } from '../../core/session';
import { sharedCfg } from '../../core/settings';
import { T } from '../prompt-text';
import { blockHurts, blockPair } from '../social/blocks/block';
import { unblockPair, unblockSaid } from '../social/blocks/unblock';
import { stopRingOf } from '../social/rings/ring';
import { chatOf } from '../store/chat-state';
import { getConv } from '../store/records';
import { tooYoung } from '../town/world';
import { startExchange } from './start';
import { stopReply } from './stop';

const HOW = 'the player unblocked them';

function callPlansOff(me: string, zoi: string): void {
  const plans = services.HalcyraPlans;
  // Without a plans service, or with no plans for the two, the loop has nothing to do.
  for (const { plan } of plans?.forPerson?.(me, zoi) ?? []) plans?.cancel?.(plan.id, 'blocked');
}

/** The played Zoi blocks that Zoi, until the player lifts it. */
export function playerBlock(zoi: string): void {
  const me = session.ownerId;
  const conv = getConv(zoi, true);
  if (!me || !conv) return;
  stopRingOf(zoi);
  const key = keyOf(conv);
  if (stopReply(key))
    log.info('dm', 'blocked while they were answering: that reply is stopped', { conv: key });
  // The hurt follows only when blockPair reports a block. It is not awaited, so the save below
  // does not wait for it.
  if (blockPair(conv, me, zoi, '', true)) void blockHurts(conv, me, zoi);
  guarded('block', 'calling the plans off', () => callPlansOff(me, zoi));
  saveGame();
}

/** The model decides whether the unblocked Zoi says anything at all. */
function unblockText(conv: Conversation, me: string, zoi: string): void {
  // No text from a Zoi who is too young, with texting first switched off, or while an exchange
  // already runs in this chat.
  if (tooYoung(zoi) || !isOn(sharedCfg(), 'textFirst') || chatOf(keyOf(conv)).running) return;
  try {
    startExchange(conv, me, zoi, 'milestone', T('dm.event.unblocked', { other: firstName(conv, me) }));
  } catch (error) {
    // The block is already lifted at this point and stays so when the exchange cannot start.
    log.warn('block', 'no text about the unblock', { error: errorText(error) });
  }
}

/** Lifts the played Zoi's block on that Zoi. A block of theirs stays. */
export function playerUnblock(zoi: string): void {
  const conv = getConv(zoi);
  const block = conv?.block;
  if (!conv || !block) return;
  if (block.by === session.ownerId) {
    unblockPair(conv, HOW);
    // A block can remain after the lifting, and then no text is started.
    if (!conv.block) unblockText(conv, block.by, zoi);
  } else if (block.mine) {
    // Taken out before the delete, since unblockSaid still needs it.
    const { mine } = block;
    delete block.mine;
    unblockSaid(conv, mine, HOW);
  }
}
