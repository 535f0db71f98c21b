import { type ArgsOf, type OpName, QUEUEABLE } from '../link/protocol/ops';
import { writeCache } from '../replica/cache';
import { replica } from '../replica/record';
import { ask, askAgain, canWait, newEntry, originNow, redraw, zoiChanged } from './ask';
import { notDone, refusalIn } from './not-done';
import { enqueue, outbox } from './queue';
import { type Entry, turnsStrict } from './rules';
import { DID_NOT_GO, failureWords } from './words';

function keepForLater(entry: Entry, failure: unknown): void {
  if (zoiChanged(failure) && turnsStrict(entry, originNow(), replica.caps?.memAnyZoi)) entry.strict = true;
  outbox.retry = true;
  enqueue(entry);
  // So that the edit still shows after a restart with the game closed.
  writeCache();
}

/**
 * An edit that the replica has already, and that needs no answer. One that timed out is not kept: sent again
 * after a newer edit of the same thing, it would put the old value back.
 */
export function tell<Name extends OpName>(op: Name, args: ArgsOf<Name>, forOwner?: string | null): void {
  const origin = QUEUEABLE.has(op) ? originNow(forOwner) : null;
  const entry = origin && newEntry(op, args, origin);
  (entry ? askAgain(entry) : ask(op, args)).catch((failure) => {
    if (entry && canWait(failure)) keepForLater(entry, failure);
    else if (QUEUEABLE.has(op)) notDone(failureWords(failure));
  });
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
