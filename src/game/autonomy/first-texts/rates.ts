import { type Rate, rateOf } from '../../../core/records/settings-record';
import { sharedCfg } from '../../../core/settings';
import type { TieKind } from '../../town/tie-kinds';

const MINUTE_MS = 60_000;

/** The gaps are in game minutes. */
export interface TextRate {
  /** Between any two starts. */
  gap: number;
  /** Starts in a game day. */
  cap: number;
  /** Before the same Zoi again. */
  person: number;
  /** That a minute's roll goes ahead. */
  chance: number;
  boost?: Partial<Record<TieKind, number>>;
  /** After this much real time a partner may start, though nobody else may yet. */
  partnerMs?: number;
}

export const PRO_RATES: Record<Rate, TextRate> = {
  low: { gap: 360, cap: 1, person: 1440, chance: 0.05 },
  normal: { gap: 180, cap: 3, person: 720, chance: 0.08 },
  high: {
    gap: 90,
    cap: 6,
    person: 360,
    chance: 0.16,
    boost: { partner: 2.5, best: 1.5 },
    partnerMs: 15 * MINUTE_MS,
  },
};

/** The game can run fast, so there are gaps in real time too: between any two starts, and for one Zoi. */
export const PRO_REAL_GAP_MS = 30 * MINUTE_MS;
export const PRO_PERSON_REAL_MS = 45 * MINUTE_MS;

/** Before this hour it is night. */
export const PRO_FROM_HOUR = 7;

export const proRate = (): TextRate => PRO_RATES[rateOf(sharedCfg(), 'textFirstRate')];
