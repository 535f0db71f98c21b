import { clamp } from '../../../core/basics/numbers';
import { isRecord } from '../../../core/basics/text';
import type { Tier } from '../../../core/brain/voice';
import type { BondChange, BondKind, BondMove } from '../../../core/records/conversation';

const BOND_SCALE = 2;
const BOND_DAY_CAP = 10;
const BOND_MAX_GAP = 30;
const SCALE_END = 100;

const TONE_STEPS: Record<string, number> = { kind: 1, encouraging: 1, hostile: -1 };

const TIER_WORDS: Record<Tier, string> = {
  stranger: 'strangers',
  acquaintance: 'acquaintances',
  friend: 'friends',
  close: 'close friends',
  romance: 'together',
  family: 'family',
  business: 'work contacts',
  sour: 'on bad terms',
};

/** One kind as it is to be written. */
export interface Step {
  kind: BondKind;
  /** What the note and the day's total go by. */
  amount: number;
  average: number;
  target: number;
}

const twoDecimals = (value: number): number => Math.round(value * 100) / 100;

export const kindsOf = (change: BondChange) => Object.entries(change) as [BondKind, number][];

function unlessEmpty(change: BondChange): BondChange | null {
  const moving = kindsOf(change).filter(([, amount]) => amount !== 0);
  return moving.length > 0 ? Object.fromEntries(moving) : null;
}

/** What a reply asked for counts double; a warm or hostile tone moves Friendship when it asked for none. */
export function changeFor(asked: BondChange | null | undefined, toneGroup: string): BondChange | null {
  const change: BondChange = {};
  for (const [kind, amount] of kindsOf(asked ?? {})) {
    const whole = Math.round(Number(amount));
    if (whole) change[kind] = whole * BOND_SCALE;
  }
  change.Friendship ??= TONE_STEPS[toneGroup] ?? 0;
  return unlessEmpty(change);
}

/** The change that undoes these moves. */
export function reversed(moves: readonly BondMove[]): BondChange | null {
  const change: BondChange = {};
  for (const { kind, d } of moves) change[kind] = (change[kind] ?? 0) - d;
  return unlessEmpty(change);
}

export const bondWithout = (change: BondChange, left: BondKind): BondChange =>
  Object.fromEntries(kindsOf(change).filter(([kind]) => kind !== left));

/** The game writes one value to both sides of a pair, so both go to their average plus the amount. */
export function stepFor(
  kind: BondKind,
  asked: number,
  usedToday: number,
  [a, b]: readonly unknown[],
): Step | 'capped' | 'unread' | 'far apart' {
  const amount = clamp(asked, -BOND_DAY_CAP - usedToday, BOND_DAY_CAP - usedToday);
  if (amount === 0) return 'capped';
  if (typeof a !== 'number' || typeof b !== 'number') return 'unread';
  if (Math.abs(a - b) > BOND_MAX_GAP) return 'far apart';
  const average = (a + b) / 2;
  return { kind, amount, average, target: twoDecimals(clamp(average + amount, -SCALE_END, SCALE_END)) };
}

/** What really moved, which is what a Try again takes back: at the end of the scale it is less than the amount. */
export function moveOf({ kind, amount, average, target }: Step): BondMove {
  const cutShort = Math.abs(average + amount) > SCALE_END;
  return { kind, d: cutShort ? Math.trunc(target - average) || 0 : amount };
}

/** The game gives the number of values that it has set, or says it in words. */
export function wasAccepted(answer: unknown): boolean {
  const { stats_set, message } = isRecord(answer) ? answer : { message: answer };
  return Number(stats_set ?? /Set (\d+) stat/.exec(String(message))?.[1]) > 0;
}

/** "Friendship +2 · Romance −2 · now together". The chat tells it from other notes by its start. */
export function noteFor(steps: readonly Step[], newTier?: Tier): string {
  const moves = steps.map(({ kind, amount }) => `${kind} ${amount > 0 ? '+' : '\u2212'}${Math.abs(amount)}`);
  const words = newTier && TIER_WORDS[newTier];
  return [...moves, ...(words ? [`now ${words}`] : [])].join(' \u00b7 ');
}
