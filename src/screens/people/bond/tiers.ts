import type { BondKind } from '../../../core/conversation';
import { clamp } from '../../../core/numbers';

/** One bar of a relationship. */
export interface RelRow {
  k: BondKind;
  icon: string;
  color: string;
  /** A word for each stretch of the scale, rising. */
  tiers: readonly string[];
}

/** Each stretch ends below its bound. */
const BOUNDS = [-60, -30, -8, 8, 30, 60, 85, 101];

export const BOND_STEP = 5;

export const REL_ROWS = [
  {
    k: 'Friendship',
    icon: 'rel-friend',
    color: '#4a90e2',
    tiers: ['Enemy', 'Rival', 'Disliked', 'Stranger', 'Acquaintance', 'Friend', 'Close friend', 'BFF'],
  },
  {
    k: 'Romance',
    icon: 'rel-romance',
    color: '#ef4a7b',
    tiers: ['Repulsed', 'Turned off', 'Cold', 'No spark', 'Interested', 'Crush', 'In love', 'True love'],
  },
  {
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
  },
] as const satisfies RelRow[];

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

export const onScale = (value: unknown): number => clamp(Number(value) || 0, -100, 100);

export const relTier = ({ tiers }: RelRow, value: number): string =>
  tiers[BOUNDS.findIndex((bound) => bound > onScale(value))] ?? '';

/** Both must be grown up. A player who has given no age counts as one. */
export function coupleAllowed(zoiIsAdult: unknown, playerAge: unknown): boolean {
  const age = Number(playerAge);
  return zoiIsAdult === true && !(age >= 1 && age <= 17);
}
