/** A call asked for from another screen starts only once the Call screen shows: its End button must be in sight. */
import { nav } from '../../chrome/nav';
import { route } from '../../chrome/screens';
import { msSince } from '../../core/basics/numbers';
import { refreshKey } from '../speech/keys';
import { type AnsweredRing, start } from './dial';
import { change, inCall, type Peer } from './state';

const FOLLOW_UP_MS = 60;
const LAPSE_MS = 45_000;

let pending: { peer: Peer; ring?: AnsweredRing; at: number } | null = null;

/** The Call screen has been opened. A call that is on already is the one to go on with. */
export function showCall(): void {
  const asked = pending && msSince(pending.at) < LAPSE_MS ? pending : null;
  pending = null;
  void refreshKey();
  if (inCall()) return;
  change({ lastPeer: null, note: '', endedItself: false });
  if (asked) void start(asked.peer, asked.ring);
}

export function openCall(id: string | number, name = '', ring?: AnsweredRing): void {
  pending = { peer: { id: String(id), name }, ring, at: Date.now() };
  nav('call');
  // Going to the screen that already shows does nothing.
  setTimeout(() => pending && route.screen === 'call' && showCall(), FOLLOW_UP_MS);
}
