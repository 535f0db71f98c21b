import { guarded, orElse } from '../../../core/async';
import type { EndedCall } from '../../../core/brain/treat';
import { bgCall } from '../../../core/command';
import { door } from '../../../core/door';
import { saveGame } from '../../../core/host-env';
import { log } from '../../../core/log';
import { services } from '../../../core/services';
import { firstNameIn, session } from '../../../core/session';
import { T } from '../../prompt-text';
import { getConv } from '../../store/records';
import { tooYoung } from '../../town/world';
import { leaningsOf } from '../blocks/hold';
import { excused } from './excuses';
import { treatTieOf } from './fact';
import { treatNudge } from './nudge';
import { counting, TALK, treatProbing, treatRec } from './records';

export type RingOutcome = 'missed' | 'declined';

const RING_KINDS = { missed: 'ringMissed', declined: 'ringDeclined' };

/** Undefined when the game lists nothing between the two. */
async function friendshipOf(from: string, to: string): Promise<number | undefined> {
  const list = await bgCall('relationships.list', { owner_id: Number(from) });
  const entry = list?.relationships?.find(({ target_id }) => String(target_id) === to);
  return entry && (entry.stats?.Friendship?.value ?? 0);
}

/** The caller remembers a ring that was not picked up, and unless it is excused it counts against `to`. */
export function treatRing(from: string, to: string, outcome: RingOutcome, swapped = false): void {
  const conv = getConv(from, false, to);
  if (!tooYoung(from) && !treatProbing()) {
    const other = firstNameIn(conv?.names[to] || session.nameCache[to] || '') || 'them';
    door.memory.addItem(from, to, T(`treat.memory.${outcome}`, { other }), { auto: true });
  }
  const counted = counting(from, to);
  if (!counted) return;
  const { rules, record, now, pair } = counted;
  if (swapped || excused(to, now - 1)) {
    log.info('treat', 'a call to a household Zoi nobody was playing: not held against them', { pair });
    return;
  }
  const kind = RING_KINDS[outcome];
  rules.count(record, kind, { now, by: to, n: 1 });
  guarded('treat', 'the nudge for a ring', async () => {
    const [friendship, dials] = await Promise.all([
      friendshipOf(from, to),
      orElse(() => leaningsOf(from), {}),
    ]);
    if (treatRec(from, to) !== record) return;
    treatNudge(counted, { kind, zoi: from, other: to, conv, friendship, dials, tie: treatTieOf('') });
  });
}

/** A call of the played Zoi's is over; the rules say whether somebody hung up on the other. */
export function callEnded(who: string | number, call: EndedCall | null | undefined): void {
  if (!call) return;
  const [played, other] = [String(who), String(call.other || TALK)];
  const hangup = services.HalcyraTreat?.hangup({ lines: call.lines, secs: call.secs, endedBy: call.hungBy });
  const counted = hangup && counting(played, other);
  if (!hangup || !counted) return;
  // In Talk the phone's end is the player's, and the played Zoi is the one spoken to.
  const [phoneEnd, farEnd] = other === TALK ? [TALK, played] : [played, other];
  const [by, zoi] = hangup.by === 'me' ? [phoneEnd, farEnd] : [farEnd, phoneEnd];
  const { rules, record, now, pair } = counted;
  rules.count(record, 'hungUp', { now, by, n: 1, mark: call.id });
  treatNudge(counted, { kind: 'hungUp', zoi, other: by, conv: getConv(other, false, played) });
  log.info('treat', 'hung up on', { pair, by });
  saveGame();
}
