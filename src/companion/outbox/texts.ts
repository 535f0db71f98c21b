import type { ArgsOf } from '../link/protocol/ops';
import { ask, newEntry, originNow, redraw } from './ask';
import { textsNow } from './bubbles';
import { dequeue, enqueue, outbox, storeOutbox } from './queue';
import { type Bubble, isText, turn } from './rules';
import { flush, send } from './send';

type TextOp = 'talk.send' | 'threads.send';

/** Sends a text whose bubble is already in its chat. It goes behind what waits for the same Zoi. Never rejects. */
export async function sendMsg<Name extends TextOp>(
  op: Name,
  args: ArgsOf<Name>,
  bubble: Bubble,
): Promise<void> {
  const origin = originNow();
  if (origin) {
    const text = { ...newEntry(op, args, origin), ...bubble, id: bubble.msg.id };
    return send(text);
  }
  await ask(op, args).catch(() => {
    bubble.msg.rc = 'failed';
    redraw();
  });
}

/**
 * The game has gone, and what it had taken but not shown may be lost with it: a text can wait there for an answer
 * that is being written. The game's next snapshot shows first whether it was stored after all.
 */
export function takeUnshownBack(): void {
  outbox.open = false;
  for (const entry of outbox.entries) if (isText(entry) && entry.msg.rc === 'sent') turn(entry, 'queued');
  storeOutbox();
}

/**
 * Puts the failed texts of one chat of the played Zoi back in line, all before the first goes. Tell the game of the Try
 * again only then, or it would start an answer to nothing.
 */
export function sendAgain(scope: Bubble['scope'], key: string): void {
  const failed = textsNow().filter(
    (text) => text.scope === scope && text.key === key && text.msg.rc === 'failed',
  );
  dequeue(...failed);
  for (const text of failed) {
    turn(Object.assign(text, newEntry(text.op, text.args, text.origin)), 'queued');
    enqueue(text);
  }
  void flush();
}
