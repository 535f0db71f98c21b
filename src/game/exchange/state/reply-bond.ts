import { sameLoad } from '../../../core/async';
import { saveGame } from '../../../core/host-env';
import type { BondMove, Message } from '../../../core/records/conversation';
import { nudgeBond } from '../../social/bond/nudge';
import { reversed } from '../../social/bond/rules';

/** The relationship writes that the game is still storing, by the text that will carry their moves. */
const writing = new WeakMap<Message, Promise<void>>();

/** Once the write is in, its moves are kept on the reply's first text, where a Try again finds them. */
export function keepMovesOn(text: Message | undefined, write: Promise<BondMove[]>): Promise<unknown> {
  if (!text) return write;
  const inSameLoad = sameLoad();
  const kept: Promise<void> = write
    .then((moves) => {
      if (moves.length === 0 || !inSameLoad()) return;
      text.bondFx = moves;
      // The write saved its note before the moves were known here.
      saveGame();
    })
    .finally(() => writing.get(text) === kept && writing.delete(text));
  writing.set(text, kept);
  return kept;
}

async function takeBack(
  reply: Message[],
  pending: Promise<void>[],
  a: string,
  b: string,
): Promise<BondMove[]> {
  const inSameLoad = sameLoad();
  if (pending.length > 0) await Promise.allSettled(pending);
  if (!inSameLoad()) return [];
  const moves = reply.flatMap(({ bondFx }) => bondFx ?? []);
  for (const message of reply) delete message.bondFx;
  const undone = await nudgeBond(null, a, b, reversed(moves), true);
  // Or a game closed during the try would come back with the moves, and take them back once more.
  if (inSameLoad()) saveGame();
  return undone;
}

/** Undoes a reply's relationship change and gives what really moved; null when it had made none. */
export function takeBondBack(reply: Message[], a: string, b: string): Promise<BondMove[]> | null {
  const pending = reply.flatMap((message) => writing.get(message) ?? []);
  if (pending.length === 0 && !reply.some(({ bondFx }) => bondFx?.length)) return null;
  return takeBack(reply, pending, a, b).catch(() => []);
}
