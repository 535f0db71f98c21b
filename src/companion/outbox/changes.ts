import { type ArgsOf, type OpName, QUEUEABLE, UNSAID } from '../link/protocol/ops';
import { cacheSnapshot, writeCache } from '../replica/cache';
import { replica } from '../replica/record';
import { ask, askAgain, canWait, newEntry, originNow, redraw, zoiChanged } from './ask';
import { flush } from './flush';
import { notDone, refusalIn } from './not-done';
import { enqueue, isWaitedFor, storedUntil, takeBack } from './queue';
import { type Entry, turnsStrict } from './rules';
import { isOnUnsent } from './unsent';
import { DID_NOT_GO, failureWords } from './words';

/** With the cached copy written too, the edit still shows after a restart with the game closed. */
function keep(entry: Entry, put: typeof enqueue): void {
  put(entry);
  writeCache();
}

function sayRefused(op: OpName, failure: unknown): void {
  if (QUEUEABLE.has(op) && !UNSAID.has(op)) notDone(failureWords(failure));
}

async function send(entry: Entry): Promise<void> {
  if (isWaitedFor(entry.origin) || isOnUnsent(entry)) {
    keep(entry, enqueue);
    return flush();
  }
  // An app that is killed meanwhile shows the edit at its next start, too.
  cacheSnapshot();
  try {
    await storedUntil(askAgain(entry), entry);
  } catch (failure) {
    if (!canWait(failure)) return sayRefused(entry.op, failure);
    if (zoiChanged(failure) && turnsStrict(entry, originNow(), replica.caps?.memAnyZoi)) entry.strict = true;
    keep(entry, takeBack);
  }
}

/**
 * An edit that the replica has already, and that needs no answer. One that timed out is not kept: sent again
 * after a newer edit of the same thing, it would put the old value back.
 */
export function tell<Name extends OpName>(op: Name, args: ArgsOf<Name>, forOwner?: string | null): void {
  const origin = QUEUEABLE.has(op) ? originNow(forOwner) : null;
  if (origin) void send(newEntry(op, args, origin));
  else ask(op, args).catch((failure) => sayRefused(op, failure));
}

/** Now or never: `done` changes the replica, once the game has done it. Never rejects. */
export async function tellNow<Name extends OpName>(
  op: Name,
  args: ArgsOf<Name>,
  done?: () => void,
): Promise<{ ok: boolean }> {
  const refusal = await ask(op, args).then((answer) => refusalIn(answer, DID_NOT_GO), failureWords);
  if (refusal !== null) notDone(refusal);
  else if (done) {
    done();
    redraw();
  }
  return { ok: refusal === null };
}
