import { isZoi } from '../../../core/basics/text';
import type { TreatStanding } from '../../../core/brain/treat';
import { log } from '../../../core/log';
import type { Conversation } from '../../../core/records/conversation';
import { clock } from '../../../core/session';
import { nudgeBond } from '../bond/nudge';
import { type Counting, treatProbing } from './records';

/** `other` did it to `zoi`. A change is noted in `conv`, when there is one. */
export interface Slight extends TreatStanding {
  kind: string;
  zoi: string;
  other: string;
  conv: Conversation | null;
}

/** A count may cost a point of Friendship. The player has no bar to move. */
export function treatNudge({ rules, record, now, pair }: Counting, slight: Slight): void {
  const { kind, zoi, other, conv, ...standing } = slight;
  if (treatProbing() || !isZoi(zoi) || !isZoi(other)) return;
  const change = rules.nudge(record, kind, { now, day: clock.dayNum, other, ...standing });
  if (!change) return;
  nudgeBond(conv, zoi, other, change).catch(() => {});
  log.info('treat', `friendship down by one: ${kind}`, { pair });
}
