import { convKey } from '../../../conversations/pair';
import { gameMinute } from '../../../core/clock';
import { log } from '../../../core/log';
import { services } from '../../../core/services';
import { PRO_RETRY_MIN } from '../draw';
import { giveOwnMarksBack, ledger, type Pending, proGiveBack, takePending, uncount } from './ledger';
import { proRate } from './rates';

const NOT_NOW = ['skip', 'unread', 'read'];

/** Backdates the Zoi's mark, so that their gap ends after the short wait. */
function allowRetry(zoi: string): void {
  const now = gameMinute();
  if (now !== null) ledger.by[zoi] = now - proRate().person + PRO_RETRY_MIN;
}

/** The Zoi's own marks stay, so that a chat that cannot run is not picked again the next minute. */
function dropped(pending: Pending, unstarted: boolean): void {
  if (unstarted) proGiveBack(pending);
  log.info('dm', 'proactive: dropped before an answer', { from: pending.zoi, given_back: unstarted });
}

function asleep(pending: Pending): void {
  proGiveBack(pending);
  giveOwnMarksBack(pending);
  allowRetry(pending.zoi);
  log.info('dm', 'proactive: asleep, gaps given back', { from: pending.zoi });
}

function declined({ zoi, reasonId }: Pending): void {
  const { stats } = ledger;
  stats.asked++;
  stats.skipped++;
  allowRetry(zoi);
  const skipped = `${stats.skipped} of ${stats.asked}`;
  log.info('dm', 'proactive: not now', { from: zoi, asked: [reasonId], skipped });
}

/** The AI is given one reason, so whatever number it names, it took the first. */
function posted({ zoi, reasonId, heard }: Pending, me: string, picked: number | null): void {
  const { stats } = ledger;
  stats.asked++;
  stats.first++;
  ledger.last[zoi] = reasonId;
  if (heard) services.HalcyraGossip?.told?.(zoi, me, heard);
  const first = `${stats.first} of ${stats.asked - stats.skipped}`;
  log.info('dm', 'proactive: picked', { from: zoi, reason: reasonId, of: [reasonId], picked, first });
}

/** Books how a start came out. Only its first report counts. `unstarted` when the exchange refused to run. */
export function proPicked(
  zoi: string,
  pick: number | null,
  status: string,
  me: string,
  unstarted = false,
): void {
  const pending = takePending(convKey(me, zoi));
  if (!pending) return;
  if (status === 'dropped') dropped(pending, unstarted);
  else if (status === 'asleep') asleep(pending);
  else if (NOT_NOW.includes(status)) declined(pending);
  else posted(pending, me, pick);
}

export function proUncount(zoi: string, me: string): void {
  const pending = ledger.pending[convKey(me, zoi)];
  if (pending) uncount(pending);
}
