import { type ArgsOf, type OpName, QUEUEABLE, UNSAID } from '../link/protocol/ops';
import { cacheSnapshot } from '../replica/cache';
import { ask, newEntry, originNow, redraw } from './ask';
import { notDone, refusalIn } from './not-done';
import { send } from './send';
import { DID_NOT_GO, failureWords } from './words';

function sayRefused(op: OpName, failure: unknown): void {
  if (QUEUEABLE.has(op) && !UNSAID.has(op)) notDone(failureWords(failure));
}

/** An edit that the replica has already, and that needs no answer. `was` is what `rewrite` gave. */
export function tell<Name extends OpName>(
  op: Name,
  args: ArgsOf<Name>,
  forOwner?: string | null,
  was?: string[],
): void {
  const origin = QUEUEABLE.has(op) ? originNow(forOwner) : null;
  if (!origin) return void ask(op, args).catch((failure) => sayRefused(op, failure));
  // With the cached copy written too, the edit still shows after a restart with the game closed.
  cacheSnapshot();
  void send({ ...newEntry(op, args, origin), was });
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
