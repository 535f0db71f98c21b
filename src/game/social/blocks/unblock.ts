import { render } from '../../../chrome/screens';
import { firstName } from '../../../conversations/names';
import { otherId } from '../../../conversations/pair';
import { saveGame } from '../../../core/host-env';
import { log } from '../../../core/log';
import type { Block, Conversation } from '../../../core/records/conversation';
import { services } from '../../../core/services';
import { push } from '../../store/records';
import { pinLine } from '../../store/remember';

/** What a block leaves behind once it has been taken off the chat. */
export function unblockSaid(conv: Conversation, { by, own }: Block, how: string): void {
  const other = otherId(conv, by);
  const [blocker, blocked] = [firstName(conv, by), firstName(conv, other)];
  push(conv, by, 'note', `${blocker} unblocked ${blocked}`);
  pinLine(by, other, `I unblocked ${blocked}'s number`);
  if (own) pinLine(other, by, `${blocker} unblocked my number`);
  log.info('block', `${blocker} unblocked ${blocked} (${how})`);
  if (!own) services.HalcyraVoice?.noteEvent?.(by, 'makeup');
  saveGame();
  render();
}

/** Lifts the chat's block. One the other way round, layered under it, takes its place. */
export function unblockPair(conv: Conversation, how: string): void {
  const { block } = conv;
  if (!block) return;
  if (block.mine) conv.block = block.mine;
  else delete conv.block;
  unblockSaid(conv, block, how);
}
