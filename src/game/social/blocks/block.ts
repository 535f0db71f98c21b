import { render } from '../../../chrome/screens';
import { hasRoomForBlock } from '../../../conversations/blocks';
import { firstName } from '../../../conversations/names';
import { keyOf } from '../../../conversations/pair';
import { endWaitingTexts } from '../../../conversations/texts';
import { guarded } from '../../../core/async';
import { cutAt, errorText, isZoi } from '../../../core/basics/text';
import { saveGame } from '../../../core/host-env';
import { log } from '../../../core/log';
import type { Block, Conversation } from '../../../core/records/conversation';
import { services } from '../../../core/services';
import { clock } from '../../../core/session';
import { T } from '../../prompt-text';
import { setAgain } from '../../store/chat-state';
import { push } from '../../store/records';
import { pinLine } from '../../store/remember';
import { tooYoung } from '../../town/world';
import { nudgeBond } from '../bond/nudge';
import { startHold } from './hold';
import { blockSnapshot } from './snapshot';

const WHY_MAX = 200;

function newBlock(by: string, why: string, own: boolean): Block {
  const day = clock.dayNum;
  return {
    by,
    at: Date.now(),
    why: cutAt(why, WHY_MAX),
    ...(day !== null && { day, checkedDay: day }),
    ...(own && { own }),
  };
}

/** Making up is measured from how the two stood when the block was set. */
async function noteStanding(conv: Conversation, block: Block, other: string): Promise<void> {
  const snapshot = await blockSnapshot(block.by, other);
  if (conv.block !== block) return;
  Object.assign(block, snapshot);
  saveGame();
}

/** A Zoi's block ends in time, and the next one holds longer; the player's does neither. */
function startZoiBlock(conv: Conversation, block: Block, other: string): void {
  const { by } = block;
  conv.blockTimes = { ...conv.blockTimes, [by]: (conv.blockTimes?.[by] ?? 0) + 1 };
  guarded('block', 'the hold', () => startHold(conv, block));
  services.HalcyraVoice?.noteEvent?.(by, 'block');
  guarded('block', 'the snapshot', () => noteStanding(conv, block, other));
}

/** `by` blocks `other`; `own` when it is the player who does. False when no block was set. */
export function blockPair(conv: Conversation, by: string, other: string, why: string, own = false): boolean {
  if (!isZoi(by) || !isZoi(other) || !hasRoomForBlock(conv, by, own)) return false;
  const block = newBlock(by, why, own);
  if (conv.block) conv.block.mine = block;
  else conv.block = block;
  if (!own) startZoiBlock(conv, block, other);

  const [blocker, blocked] = [firstName(conv, by), firstName(conv, other)];
  log.info('block', `${blocker} blocked ${blocked}`, { conv: keyOf(conv), why: block.why, own });
  const because = block.why ? `: ${block.why}` : '';
  pinLine(by, other, `I blocked ${blocked}'s number${because}`);
  if (own) pinLine(other, by, `${blocker} blocked my number`);

  endWaitingTexts(conv, other, 'blocked');
  setAgain(keyOf(conv), false);
  delete conv.wait;
  // The reading of later texts knows this note by the word " blocked ".
  push(conv, by, 'note', `${blocker} blocked ${blocked}`);
  saveGame();
  render();
  return true;
}

/** How a Zoi takes being blocked by the player. Never rejects. */
export async function blockHurts(conv: Conversation, by: string, zoi: string): Promise<void> {
  if (tooYoung(zoi)) return;
  try {
    const why = T('block.felt.why', { other: firstName(conv, by) });
    await Promise.all([
      services.HalcyraActions?.mood?.('upset', 1, zoi, 'blocked', why, T('block.felt.title')),
      nudgeBond(conv, zoi, by, { Friendship: -1 }),
    ]);
  } catch (error) {
    log.warn('block', 'could not show how they took it', { error: errorText(error) });
  }
}
