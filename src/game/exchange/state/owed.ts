import { gameMinute } from '../../../core/clock';
import type { OwedReply } from '../../../core/records/conversation';
import { clock } from '../../../core/session';
import type { Start } from './exchange';

/** Has the check-back look at these texts again as game time moves on. */
export function oweReply(
  { conv, sender, responder }: Pick<Start, 'conv' | 'sender' | 'responder'>,
  { status, tries = 0, asleep = false }: Pick<OwedReply, 'status'> & Partial<OwedReply>,
): void {
  conv.wait = {
    status,
    sender,
    responder,
    hour: clock.hour,
    gm: gameMinute(),
    day: clock.day_of_week,
    at: Date.now(),
    tries,
    asleep,
  };
}
