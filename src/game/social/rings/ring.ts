import { newId } from '../../../chatkit/thread/rules/ids';
import { render } from '../../../chrome/screens';
import { tour } from '../../../chrome/tour';
import { firstName, nameIn } from '../../../conversations/names';
import { guarded } from '../../../core/async';
import { toast } from '../../../core/command';
import { saveGame } from '../../../core/host-env';
import { log } from '../../../core/log';
import type { Conversation } from '../../../core/records/conversation';
import { isOn } from '../../../core/records/settings-record';
import { services } from '../../../core/services';
import { type IncomingCall, session } from '../../../core/session';
import { phoneLinked, sharedCfg } from '../../../core/settings';
import { getConv, push } from '../../store/records';
import { whyAway } from '../../town/deaths-jail';
import { tooYoung } from '../../town/world';
import { type RingOutcome, treatRing } from '../treat/calls';
import { countRing } from './limits';
import { callAllowed, callRecord, gameTime } from './record';

const RING_MS = 45_000;
const TOAST_SECONDS = 8;

/** Why a Zoi rings of their own accord. A call that a reply asked for has none. */
export interface CallPlan {
  reasonId: string;
  reason: string;
}

interface Ring extends Omit<IncomingCall, 'ms'> {
  /** Who was played when it began: a ring never follows the player to another Zoi. */
  to: string;
  reason?: string;
}

/** One at a time, and never saved. */
let ringing: { ring: Ring; timer: ReturnType<typeof setTimeout> } | null = null;

/** The call that rings in the phone app now. */
export const incoming = (): Readonly<Ring> | null => ringing?.ring ?? null;

export function incomingForPhone(): IncomingCall | null {
  if (!ringing) return null;
  const { id, from, name, at } = ringing.ring;
  return { id, from, name, at, ms: RING_MS };
}

/** Whether anybody may text or ring this Zoi unasked now. */
export const mayDisturb = (me: string): boolean =>
  !tooYoung(me) && !whyAway(me) && !tour.showing() && !ringing && !services.HalcyraChat?.callBusy?.();

/** The player takes calls, and has a phone to take them on. */
export const takesCalls = (): boolean => isOn(sharedCfg(), 'zoiCalls') && phoneLinked();

/** Whether `responder` may ring `sender` in place of texting. Only the played Zoi's phone ever rings. */
export const callOffer = (sender: string, responder: string): boolean =>
  sender === session.ownerId &&
  takesCalls() &&
  mayDisturb(sender) &&
  !whyAway(responder) &&
  callAllowed(responder);

/** Ends the ring without a trace, and gives it. */
export function stopRinging(): Ring | null {
  const ring = incoming();
  clearTimeout(ringing?.timer);
  ringing = null;
  return ring;
}

/** For a caller who has died or was blocked. */
export function stopRingOf(caller: string): void {
  if (incoming()?.from === caller) stopRinging();
}

/** The one end of every ring that was not answered. */
function callOutcome({ from, to }: Ring, outcome: RingOutcome, swapped = false): void {
  const conv = getConv(from, true, to);
  if (!conv) return;
  push(conv, from, 'note', outcome === 'declined' ? 'Call declined' : 'Missed call');
  if (outcome === 'missed') conv.unread[to] = true;
  guarded('treat', 'a ring not picked up', () => treatRing(from, to, outcome, swapped));
  saveGame();
}

function ringOut(ring: Ring): void {
  stopRinging();
  callOutcome(ring, 'missed');
  log.info('call', 'the call was not answered', { from: ring.from });
  render();
}

/** `from` rings `to`, if every limit allows it. */
export function ringIncoming(conv: Conversation, from: string, to: string, plan?: CallPlan): void {
  const time = gameTime();
  if (!time || !callOffer(to, from) || tooYoung(from) || getConv(from)?.block) return;
  const record = callRecord();
  countRing(record, from, time);
  if (plan) record.lastReason[from] = plan.reasonId;
  const ring = { id: newId(), from, to, name: nameIn(conv, from), at: Date.now(), reason: plan?.reason };
  ringing = { ring, timer: setTimeout(ringOut, RING_MS, ring) };
  log.info('call', "ringing the player's phone", { from, to });
  toast(`${firstName(conv, from)} is calling. Pick up in the Nimbla phone app.`, TOAST_SECONDS);
  saveGame();
  render();
}

const takeRing = (id: string): Ring | null => (incoming()?.id === id ? stopRinging() : null);

/** Gives the brain's answer to the start of the call. */
export async function answerCall(id: string): Promise<{ ok: boolean; error?: string }> {
  const ring = takeRing(id);
  const started = ring && services.HalcyraChat?.callStart?.(ring.from, 'in', ring.reason);
  return started ?? { ok: false, error: 'They hung up.' };
}

export function declineCall(id: string): { ok: boolean } {
  const ring = takeRing(id);
  if (!ring) return { ok: false };
  callOutcome(ring, 'declined');
  render();
  return { ok: true };
}

export function missedOnSwap(): void {
  const ring = stopRinging();
  if (!ring) return;
  callOutcome(ring, 'missed', true);
  log.info('call', 'the player swapped away during the ring: a missed call', {
    from: ring.from,
    to: ring.to,
  });
}
