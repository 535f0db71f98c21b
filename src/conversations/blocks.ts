import type { Block, Conversation, Message } from '../core/records/conversation';

type Chat = Pick<Conversation, 'block'> | null | undefined;

/** Two Ruza may have blocked each other: the later block is layered under the first. */
const layers = (conv: Chat): Block[] => [conv?.block ?? [], conv?.block?.mine ?? []].flat();

export const blockedByMe = (conv: Chat, me: string | null): boolean =>
  layers(conv).some(({ by }) => String(by) === me);

export const blockedByThem = (conv: Chat, me: string | null): boolean =>
  layers(conv).some(({ by }) => String(by) !== me);

/** The player has blocked `me` while playing the other one, and alone lifts that. */
export const blockedByPlayer = (conv: Chat, me: string | null): boolean =>
  layers(conv).some(({ by, own }) => own && String(by) !== me);

export function blockStatus(conv: Chat, me: string | null): string {
  if (blockedByMe(conv, me)) return 'Blocked';
  return blockedByThem(conv, me) ? 'Blocked you' : '';
}

/** Nobody but `me` has blocked, so an undelivered text needs no reason under it. */
export const ownBlockOnly = (conv: Chat, me: string | null): boolean =>
  blockedByMe(conv, me) && !blockedByThem(conv, me);

/** Only the player's block can wait under another, and nobody blocks twice. */
export const hasRoomForBlock = ({ block }: Conversation, by: string, own: boolean): boolean =>
  !block || (own && block.by !== by && !block.mine);

/** Says that a block was set, or that it has ended. */
export const isBlockNote = ({ k, t }: Message): boolean => k === 'note' && / (un)?blocked /.test(t);

/** Leaves the blocks standing, but nothing of what was said in the chat before them. */
export function forgetReasons(conv: Conversation): void {
  for (const block of layers(conv)) {
    delete block.why;
    delete block.ask;
  }
}

export const holdsBlock = (conv: Chat, block: Block): boolean => layers(conv).includes(block);

/** How often that Zoi has blocked in this chat, counting the block that stands. */
export const timesBlocked = ({ blockTimes }: Conversation, by: string): number => blockTimes?.[by] || 1;
