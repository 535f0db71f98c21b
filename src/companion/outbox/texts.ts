import type { ArgsOf } from '../link/protocol/ops';
import { ask, askAgain, canWait, minuteNow, newEntry, originNow, redraw } from './ask';
import { idBefore, settle } from './bubbles';
import { flush } from './flush';
import { enqueue, isWaitedFor, takeBack } from './queue';
import { type Bubble, sameZoi, type TextEntry } from './rules';
import { dropUnsent, keepUnsent, unsentTexts } from './unsent';
import { timedOut } from './words';

type TextOp = 'talk.send' | 'threads.send';

const onTheirWay = new Set<TextEntry>();

function queue(text: TextEntry, put: typeof enqueue): void {
  text.msg.rc = 'queued';
  put(text);
  dropUnsent(({ id }) => id === text.id);
}

function turnedBack(text: TextEntry, failure: unknown): void {
  // The game stores a text only once under its id, so one that may have arrived can go again.
  if (canWait(failure) || timedOut(failure)) queue(text, takeBack);
  else settle(text, 'failed');
  redraw();
}

async function sendEntry(text: TextEntry): Promise<void> {
  if (isWaitedFor(text.origin)) {
    queue(text, enqueue);
    redraw();
    return flush();
  }
  keepUnsent(text);
  onTheirWay.add(text);
  try {
    await askAgain(text);
  } catch (failure) {
    // Unless a snapshot has it all the same, or its chat was cleared.
    if (unsentTexts().includes(text)) turnedBack(text, failure);
  } finally {
    onTheirWay.delete(text);
  }
}

/** Sends a text whose bubble is already in its chat. It goes behind what waits for the same Zoi. Never rejects. */
export async function sendMsg<Name extends TextOp>(
  op: Name,
  args: ArgsOf<Name>,
  bubble: Bubble,
): Promise<void> {
  const origin = originNow();
  if (origin) {
    const place = { id: bubble.msg.id, after: idBefore(bubble) };
    return sendEntry({ ...newEntry(op, args, origin), ...bubble, ...place });
  }
  await ask(op, args).catch(() => {
    bubble.msg.rc = 'failed';
    redraw();
  });
}

/**
 * The game has gone, and what it had taken but not shown may be lost with it: a text can wait there for an answer
 * that is being written. Should it be stored after all, its id keeps it from doubling.
 */
export function takeUnshownBack(): void {
  const isUnshown = (text: TextEntry) => text.msg.rc === 'sent' && !onTheirWay.has(text);
  for (const text of unsentTexts().filter(isUnshown)) queue(text, takeBack);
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
  for (const { msg } of texts) msg.rc = 'sent';
  await Promise.all(texts.map((text) => sendEntry({ ...text, origin, minute: minuteNow() })));
  if (sameZoi(origin, originNow())) retry();
}
