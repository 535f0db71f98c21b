import type { BondKind } from '../../src/core/records/conversation';
import type { Person } from './person';

export const BOND_KINDS = ['Friendship', 'Romance', 'Business', 'Family'] as const satisfies BondKind[];

/** How one person stands toward another. The way back is a tie of its own. */
export interface Tie {
  /** What the other is to them: "Spouse", "Mother", "Friend"; "..." while the game has no word for it. */
  label: string;
  /** Each from -100 to 100. */
  values: Record<BondKind, number>;
  /** The other's number is in their phone. */
  hasNumber: boolean;
}

/** By `tieKey`. */
export type Ties = Record<string, Tie>;

/** What two people can become to each other later on, and how they then feel. Spouses count as family. */
export const COUPLES = {
  Spouse: { Romance: 80, Family: 80 },
  Dating: { Romance: 60, Family: 0 },
  Ex: { Friendship: 10, Romance: 0, Family: 0 },
} satisfies Record<string, Partial<Tie['values']>>;

export type Couple = keyof typeof COUPLES;
export const PARTNERS: string[] = ['Spouse', 'Dating'] satisfies Couple[];
export const COUPLE_LABELS = Object.keys(COUPLES) as Couple[];

type BothWays = [there: number, back: number];

/** Both ties of a pair. "Mother/Daughter" reads: b is a's mother, and a is b's daughter. */
export type Pair = [a: number, b: number, labels: string, values: PairValues, numbers?: 'no numbers'];
type PairValues = Partial<Record<BondKind, BothWays>>;

export const tieKey = (from: number, to: number): string => `${from}>${to}`;

export const strangers = (): Tie => ({
  label: '...',
  values: { Friendship: 0, Romance: 0, Business: 0, Family: 0 },
  hasNumber: false,
});

/** Relatives and spouses alike, as the game counts them. */
export const isFamily = (tie: Tie): boolean => tie.values.Family !== 0;

/** People who live or work together know each other even where the save says nothing more. */
function everydayPair(a: Person, b: Person): Pair | null {
  if (a.household > 0 && a.household === b.household)
    return [a.id, b.id, 'Housemate', { Friendship: [38, 32] }];
  if (a.job && a.job.at === b.job?.at)
    return [a.id, b.id, 'Coworker', { Friendship: [12, 16], Business: [30, 26] }];
  return null;
}

export function tiesFrom(people: Person[], written: Pair[]): Ties {
  const everyday = people.flatMap((a, index) => people.slice(index + 1).map((b) => everydayPair(a, b)));
  const ties: Ties = {};
  for (const [a, b, labels, values, numbers] of [...written, ...everyday.filter((pair) => pair !== null)]) {
    const [there = '', back = there] = labels.split('/');
    const oneWay = (label: string, way: 0 | 1): Tie => {
      const tie = { ...strangers(), label, hasNumber: !numbers };
      for (const kind of BOND_KINDS) tie.values[kind] = values[kind]?.[way] ?? 0;
      return tie;
    };
    ties[tieKey(a, b)] ??= oneWay(there, 0);
    ties[tieKey(b, a)] ??= oneWay(back, 1);
  }
  return ties;
}
