/*
 * Wires the outbox into the app. Installing loads the pending settings, then hooks the outbox's
 * steps onto snapshots, greetings and the end of a link, and last publishes the service through
 * which other code sends, tells and counts. The steps work on the same shared queue and pending
 * settings.
 */
import { device } from '../../core/host-env';
import { publish } from '../../core/services';
import { linkEnded } from '../link/ended';
import type { ArgsOf, OpName } from '../link/protocol/ops';
import { greeted, snapshotTaken } from '../replica/steps';
import { restoreTexts } from './bubbles';
import { restoreEdits, tell } from './changes';
import { forgetPending, layPendingOver, loadPending, resendPending } from './pending-settings';
import { expire, onCount, outbox, waiting } from './queue';
import { dropOldMarks } from './read-marks';
import type { Bubble } from './rules';
import { flush } from './send';
import { sendMsg } from './texts';

type Text = Parameters<typeof sendMsg>;

const outboxApi = {
  send: (op: Text[0], args: Text[1], msg: Bubble['msg'], scope: Bubble['scope'], key: string) =>
    sendMsg(op, args, { msg, scope, key } as Bubble),
  // No `was` is passed on, so a waiting edit made this way is not made again over a cached
  // snapshot.
  tell: <Name extends OpName>(op: Name, args: ArgsOf<Name>) => tell(op, args),
  /** Every entry, also those that the banner no longer counts. */
  count: () => waiting().length,
  // The listener hears the current count at once. It may hear the same number twice: when the
  // counts go from "2 0" to "2 1", it gets 2 again.
  onChange: (listener: (count: number) => void) => onCount(listener, true),
  flush,
};

declare module '../../core/services' {
  interface Services {
    HalcyraOutbox: typeof outboxApi;
  }
}

export function installOutbox(): void {
  // Comes first because a settings change stores the whole pending set, and would overwrite the
  // stored one if that were not loaded yet.
  loadPending();
  // Earlier versions kept the words of cards there.
  device.remove('hc_rewritten');
  snapshotTaken.on('lay the pending settings over', layPendingOver);
  // Stands before the edits step, whose `isEarly` reads the dayless time that `expire` notes.
  snapshotTaken.on('age the outbox', expire);
  snapshotTaken.on('put back the waiting edits', restoreEdits);
  snapshotTaken.on('drop the old read marks', dropOldMarks);
  snapshotTaken.on('put back the waiting texts', ({ cached }) => restoreTexts(cached));
  snapshotTaken.on('try what waits', flush);
  linkEnded.on('forget the pending settings', forgetPending);
  // Settings whose request timed out or found the game away are still pending, and go again
  // together.
  greeted.on('resend the pending settings', resendPending);
  greeted.on('flush the outbox', () => {
    outbox.open = true;
    return flush();
  });
  publish('HalcyraOutbox', outboxApi);
}
