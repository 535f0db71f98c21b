/*
 * Keeps how each Zoi sees the player: a starting point, the stats and a scenario, stored by Zoi id
 * in the save. Changes go through `write`, which merges them into the old standing and saves,
 * while `bondReset` deletes entries outright. Once a start is set, `bondSet` refuses another until
 * a reset.
 */
import type { Tone } from '../../../src/chatkit/model/extras';
import { clamp } from '../../../src/core/basics/numbers';
import type { BondEdit, BondStart, BondValues } from '../../../src/core/brain/bond';
import type { ChatBrain } from '../../../src/core/brain/chat';
import type { BondMove } from '../../../src/core/records/conversation';
import { ageClass } from '../relations';
import { keep, kept } from '../surroundings';

interface Standing {
  start?: BondStart;
  stats: BondValues;
  scenario: string;
}

declare module '../../../src/core/host-env' {
  interface SaveState {
    /** By Zoi id: how they see the player. */
    hcStanding?: Record<string, Standing>;
  }
}

const STARTS: Record<BondStart, BondValues> = {
  fresh: {},
  acquaintance: { Friendship: 15 },
  friends: { Friendship: 40 },
  close: { Friendship: 70 },
  badterms: { Friendship: -40 },
  together: { Friendship: 60, Romance: 70 },
  custom: {},
};

/** Steps of friendship for the way in which the player's texts came across. */
export const TONE_STEPS: Partial<Record<Tone, number>> = { kind: 1, encouraging: 1, hostile: -2 };

/**
 * The fallback is a new object that is not stored, so a change made to it would be lost; use
 * `write`.
 */
export const standingOf = (id: string): Standing => kept().hcStanding?.[id] ?? { stats: {}, scenario: '' };

/**
 * Stats not named in the edit stay as they were. A missing scenario keeps the old one, while an
 * empty one clears it.
 */
function write(id: string, { scenario, ...stats }: BondEdit, start = standingOf(id).start): { ok: true } {
  const before = standingOf(id);
  const after = {
    start,
    stats: { ...before.stats, ...stats },
    scenario: (scenario ?? before.scenario).trim(),
  };
  kept().hcStanding = { ...kept().hcStanding, [id]: after };
  keep();
  return { ok: true };
}

/** A first text that comes before any choice is a first meeting. */
export function settleStart(id: string): void {
  // Also closes the choice, since `bondSet` refuses once any start is there.
  if (!standingOf(id).start) write(id, {}, 'fresh');
}

/** Gives what really moved. */
export function moveFriendship(id: string, by = 0): BondMove[] {
  const { Friendship = 0 } = standingOf(id).stats;
  // The step is cut at the ends of the scale: from -99, a step of -2 moves only -1. At -100 it
  // moves nothing, and nothing is written.
  const moved = clamp(Friendship + by, -100, 100) - Friendship;
  if (moved === 0) return [];
  write(id, { Friendship: Friendship + moved });
  return [{ kind: 'Friendship', d: moved }];
}

export const bond = {
  bondGet: async (id) => ({ ...standingOf(id), adult: ageClass(id) === 'adult' }),
  bondSet: (id, key, custom) =>
    standingOf(id).start
      ? { ok: false, error: 'You have already chosen.' }
      : write(id, { ...STARTS[key], ...custom }, key),
  bondEdit: (id, edit) => write(id, edit),
  bondReset(who) {
    const ids = Object.keys(kept().hcStanding ?? {}).filter((id) => who === null || id === String(who));
    for (const id of ids) delete kept().hcStanding?.[id];
    keep();
    return { ok: true, count: ids.length };
  },
} satisfies Partial<ChatBrain>;
