/*
 * Ties the social features to the events that drive them: a new played Zoi is marked, clock reads
 * settle the marks, and a timer retries waiting words and acts while somebody is played and the
 * clock runs.
 */
import { guarded } from '../../core/async';
import { gate } from '../../core/gate';
import { clockRead, ownerChange } from '../../core/lifecycle';
import { services } from '../../core/services';
import { clock, session } from '../../core/session';
import { onTimer } from '../../core/timers';
import { wordLaterTick } from './blocks/good-words';
import { markOwner, settleMarks } from './treat/excuses';

function tryWhatWaits(): void {
  guarded('block', 'a waiting good word', wordLaterTick);
  services.HalcyraChat?.actLaterTick?.();
}

export function installSocial(): void {
  ownerChange.on('note the take-over', ({ to }) => markOwner(to));
  clockRead.on('date the take-overs', settleMarks);
  onTimer('waiting good words', tryWhatWaits, () => session.ownerId && !clock.paused && !gate.frontOn());
}
