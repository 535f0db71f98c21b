/** Each word of a row holds below the bound at its place. */
const BOUNDS = [-60, -30, -8, 8, 30, 60, 85, 101];

/** One kind of relationship, as a bar from -100 to 100. */
export interface RelRow<Kind extends string = string> {
  /** The game's name for the kind, which is also its label. */
  k: Kind;
  icon: string;
  color: string;
  tiers: readonly string[];
}

export const REL_FRIENDSHIP: RelRow<'Friendship'> = {
  k: 'Friendship',
  icon: 'rel-friend',
  color: '#4a90e2',
  tiers: ['Enemy', 'Rival', 'Disliked', 'Stranger', 'Acquaintance', 'Friend', 'Close friend', 'BFF'],
};

export const REL_ROMANCE: RelRow<'Romance'> = {
  k: 'Romance',
  icon: 'rel-romance',
  color: '#ef4a7b',
  tiers: ['Repulsed', 'Turned off', 'Cold', 'No spark', 'Interested', 'Crush', 'In love', 'True love'],
};

export const REL_BUSINESS: RelRow<'Business'> = {
  k: 'Business',
  icon: 'rel-business',
  color: '#e8a13a',
  tiers: [
    'Adversary',
    'Competitor',
    'Distrusted',
    'No dealings',
    'Contact',
    'Colleague',
    'Partner',
    'Trusted partner',
  ],
};

export const REL_ROWS = [REL_FRIENDSHIP, REL_ROMANCE, REL_BUSINESS];

export const REL_FAMILY: RelRow = {
  k: 'Family',
  icon: 'rel-family',
  color: '#3aa979',
  tiers: [
    'Disowned',
    'Estranged',
    'Distant',
    'Relatives',
    'Familiar',
    'Close family',
    'Very close',
    'Inseparable',
  ],
};

export function relTier({ tiers }: RelRow, value: number): string {
  return tiers[BOUNDS.findIndex((bound) => bound > value)] ?? tiers[tiers.length - 1] ?? '';
}
