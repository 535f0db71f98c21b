import type { ArgsOf } from '../link/protocol/ops';
import { ask, newEntry, originNow, redraw } from './ask';
import { textsNow } from './bubbles';
import { dequeue, outbox, storeOutbox, wait } from './queue';
import { type Bubble, isText, sameZoi, type TextEntry } from './rules';
import { send } from './send';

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
  outbox.greeted = false;
  outbox.entries
    .filter(isText)
    .filter(({ msg }) => msg.rc === 'sent')
    .forEach(wait);
  storeOutbox();
}

/** The failed texts of one chat of the played Zoi that never reached the game. */
export const failedTexts = (scope: Bubble['scope'], key: string): TextEntry[] =>
  textsNow().filter((text) => text.scope === scope && text.key === key && text.msg.rc === 'failed');

/** `retry` comes last, or the game would start an answer to nothing. */
export async function sendAgain(texts: readonly TextEntry[], retry: () => unknown): Promise<void> {
  const origin = originNow();
  if (!origin || texts.length === 0) return void retry();
  const again = texts.map((text) => {
    text.msg.rc = 'sent';
    return { ...text, ...newEntry(text.op, text.args, origin) };
  });
  dequeue(...texts);
  await Promise.all(again.map(send));
  if (sameZoi(origin, originNow())) retry();
}
