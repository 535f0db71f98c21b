import { gameMinute } from '../../../core/clock';
import { session } from '../../../core/session';
import { world } from '../../town/world';

/** The game minute at which the player took each Zoi over; null when the clock was unread then. */
const ownerSince = new Map<string, number | null>();

export function markOwner(id: string): void {
  ownerSince.set(id, gameMinute());
}

/** Null for a Zoi who was never taken over. A mark ahead of the clock is one of a later save, and becomes now. */
function sinceOf(id: string): number | null {
  const [mark, now] = [ownerSince.get(id), gameMinute()];
  if (mark === undefined) return null;
  const since = now === null ? mark : Math.min(mark ?? now, now);
  ownerSince.set(id, since);
  return since;
}

/** A silence that began at game minute `since` is no fault of a Zoi of the household whom nobody was playing. */
export function excused(zoi: string, since: number): boolean {
  const home = world.homeOf[session.ownerId ?? ''];
  if (!home || world.homeOf[zoi] !== home) return false;
  return zoi !== session.ownerId || (sinceOf(zoi) ?? since) > since;
}
