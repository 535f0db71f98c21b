import type { Backup, Offer } from '../../core/brain/mod/backups';

export const RESTORE_LATE_TRIES = 20;
const RESTORE_MAX_TRIES = 22;

export type Verdict =
  | { next: 'look again'; counts: boolean }
  | { next: 'nothing to put back' | 'cleared on request' | 'ask for a review' }
  | { next: 'put back'; backup: Backup };

interface Circumstances {
  /** The save holds no chats of the app. */
  fresh: boolean;
  /** Counted so far. */
  tries: number;
  /** When the player had the chats cleared; 0 for never. */
  clearedAt: number;
}

/** What follows from the backup module's offer. */
export function verdictOn(offer: Offer, { fresh, tries, clearedAt }: Circumstances): Verdict {
  if (!offer) {
    const patient = fresh && tries + 1 < RESTORE_MAX_TRIES;
    return patient ? { next: 'look again', counts: true } : { next: 'nothing to put back' };
  }
  if (offer.at == null) return { next: 'look again', counts: !offer.hold };
  if (clearedAt && offer.at <= clearedAt) return { next: 'cleared on request' };
  return offer.review || !fresh ? { next: 'ask for a review' } : { next: 'put back', backup: offer };
}
