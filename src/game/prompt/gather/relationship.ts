/*
 * Reads from the game how one Zoi feels about another and reduces it to a number or a tier; the
 * direction matters, from owner to target.
 */
import type { Tier } from '../../../core/brain/voice';
import { call } from '../../../core/command';
import type { RelationshipStats } from '../../../core/commands/relationships';
import type { BondKind } from '../../../core/records/conversation';
import { services } from '../../../core/services';

/** Undefined when the game did not answer. */
export type Stats = RelationshipStats | undefined;

/** How one Zoi feels about another, in the game's numbers. */
export async function readStats(owner: string, target: string): Promise<Stats> {
  const answer = await call('relationships.get_value_between', {
    owner_id: Number(owner),
    target_id: Number(target),
  });
  return answer?.stats;
}

/**
 * A missing kind gives NaN, which `||` turns into 0.
 */
export const statOf = (stats: Stats, kind: BondKind): number => Number(stats?.[kind]?.value) || 0;

/**
 * Empty without stats or a voice module.
 */
export const tierOf = (stats: Stats, noRomance?: boolean): Tier | '' =>
  (stats && services.HalcyraVoice?.closeness?.(stats, noRomance)) || '';
