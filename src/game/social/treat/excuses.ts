import { gameMinute } from '../../../core/clock';
import { session } from '../../../core/session';
import { world } from '../../town/world';

/** The game minute at which the player took each Zoi over; null when the clock was unread then. */
const ownerSince = new Map<string, number | null>();

export function markOwner(id: string): void {
  ownerSince.set(id, gameMinute());
}

/** At each read of the clock. A mark ahead of it is one of a later save, and becomes now like an empty one. */
export function settleMarks(): void {
  const now = gameMinute();
  if (now === null) return;
  for (const [id, mark] of ownerSince) ownerSince.set(id, Math.min(mark ?? now, now));
}

/** A silence that began at game minute `since` is no fault of a Zoi of the household whom nobody was playing. */
export function excused(zoi: string, since: number): boolean {
  const home = world.homeOf[session.ownerId ?? ''];
  if (!home || world.homeOf[zoi] !== home) return false;
  return zoi !== session.ownerId || (ownerSince.get(zoi) ?? since) > since;
}
