import type { ArgsOf } from '../link/protocol/ops';
import { ask, newEntry, originNow, redraw } from './ask';
import { newestThere } from './bubbles';
import { outbox, takeBack } from './queue';
import { type Bubble, sameZoi, type TextEntry } from './rules';
import { send } from './send';
import { dropUnsent, unsentTexts } from './unsent';

type TextOp = 'talk.send' | 'threads.send';

/** Sends a text whose bubble is already in its chat. It goes behind what waits for the same Zoi. Never rejects. */
export async function sendMsg<Name extends TextOp>(
  op: Name,
  args: ArgsOf<Name>,
  bubble: Bubble,
): Promise<void> {
  const origin = originNow();
  if (origin) {
    const text = { ...newEntry(op, args, origin), ...bubble, id: bubble.msg.id, after: newestThere(bubble) };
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
  const unshown = unsentTexts().filter(({ msg }) => msg.rc === 'sent');
  dropUnsent((text) => unshown.includes(text));
  takeBack(unshown);
}

/** The failed texts of one chat of the played Zoi that never reached the game. */
export const failedTexts = (scope: Bubble['scope'], key: string): TextEntry[] =>
  unsentTexts().filter(
    (text) =>
      text.scope === scope &&
      text.key === key &&
      text.msg.rc === 'failed' &&
      sameZoi(text.origin, originNow()),
  );

/** `retry` comes last, or the game would start an answer to nothing. */
export async function sendAgain(texts: readonly TextEntry[], retry: () => unknown): Promise<void> {
  const origin = originNow();
  if (!origin || texts.length === 0) return void retry();
  const again = texts.map((text) => {
    const after = newestThere(text);
    text.msg.rc = 'sent';
    return { ...text, ...newEntry(text.op, text.args, origin), after, waits: false };
  });
  dropUnsent((text) => texts.includes(text));
  await Promise.all(again.map(send));
  if (sameZoi(origin, originNow())) retry();
}
