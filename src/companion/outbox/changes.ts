import { minuteOf } from '../../core/clock';
import { type ArgsOf, type OpName, QUEUEABLE, UNSAID } from '../link/protocol/ops';
import { cacheSnapshot } from '../replica/cache';
import { makeEdit } from '../replica/memory';
import type { Applying } from '../replica/steps';
import { ask, newEntry, originNow, redraw } from './ask';
import { isOutdated, isTold } from './card-edits';
import { notDone, refusalIn } from './not-done';
import { dequeue, isEarly, outbox } from './queue';
import { send } from './send';
import { DID_NOT_GO, failureWords, keptChangeWords } from './words';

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

/** A snapshot lacks the edits that the game has yet to make. What waits gives way to newer words from there. */
export function restoreEdits({ snapshot, cached, before }: Applying): void {
  // Until the day was known, whatever waits was early.
  const isDue = snapshot.memory || minuteOf(before.session.clock ?? {}) === null;
  if (!isDue) return;
  const edits = outbox.entries.filter((entry) => isTold(entry) && !(entry.waits && isEarly(entry)));
  // The cached copy may lack the last words of a card. A key memory made again could stand there twice.
  if (cached) return edits.filter(({ was }) => was).forEach(makeEdit);
  const outdated = edits.filter(isOutdated);
  for (const edit of edits) if (!outdated.includes(edit)) makeEdit(edit);
  if (outdated.length === 0) return;
  dequeue(...outdated);
  notDone(keptChangeWords());
}
