export type BondValues = Partial<Record<'Friendship' | 'Romance' | 'Business', number>>;

export type BondStart = 'fresh' | 'acquaintance' | 'friends' | 'close' | 'badterms' | 'together' | 'custom';

/** New values, or a new story. */
export type BondEdit = BondValues & { scenario?: string };

/** How a played Zoi sees the player. */
export interface Bond {
  stats?: BondValues;
  /** The player's own words on how the two know each other. */
  scenario?: string;
  adult?: boolean;
  /** Set once the start is settled. */
  start?: unknown;
  /** On the phone: the game did not answer, and nothing is kept (`offline`) or this is its last answer (`stale`). */
  offline?: boolean;
  stale?: boolean;
}

export interface BondOutcome {
  ok: boolean;
  offline?: boolean;
  error?: string;
}
