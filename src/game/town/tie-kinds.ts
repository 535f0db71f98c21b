import { isZoi } from '../../core/basics/text';
import type { Tier } from '../../core/brain/voice';
import type { Reflection } from '../../core/commands/reflection';
import { proKind } from '../../world/tie-labels';

/** Empty when there is no usable tie. */
export type TieKind = ReturnType<typeof proKind> | 'acquaintance' | 'business';

/** How the played Zoi stands with somebody now, whatever the game still calls it. */
export interface Tie {
  kind: TieKind;
  /** Both are unknown for somebody of whom the game gave only flags. */
  tier: Tier | '';
  romance?: number;
}

const FLAGGED = ['partner', 'family', 'best', 'friend'] as const;

export type Flags = Partial<Record<(typeof FLAGGED)[number], boolean>>;

/** The names of the relationship steps are the same in every language of the game. */
const STEPS: Record<string, keyof Flags> = {
  romance6: 'partner',
  romance7: 'partner',
  friendship7: 'best',
  friendship5: 'friend',
  friendship6: 'friend',
};

const BY_TIER: Partial<Record<Tier | '', TieKind>> = {
  sour: 'rival',
  romance: 'partner',
  family: 'family',
  close: 'friend',
  friend: 'friend',
  acquaintance: 'acquaintance',
  business: 'business',
};

const AFTER_ROMANCE: Partial<Record<Tier | '', TieKind>> = {
  family: 'family',
  close: 'friend',
  friend: 'friend',
};

const LESS_THAN_A_HOUSEMATE: readonly TieKind[] = ['', 'stranger', 'acquaintance', 'business'];

export function flagsIn(map: Reflection['relationshipMap']): Record<string, Flags> {
  const byId: Record<string, Flags> = {};
  for (const [key, row] of Object.entries(map ?? {})) {
    const id = key.replace(/^\(Value=(\d+)\)$/, '$1');
    if (!isZoi(id)) continue;
    const flags: Flags = { family: Boolean(row?.bIsFamilyRelationship) };
    for (const step of row?.relationshipInfoList ?? []) {
      const flag = STEPS[String(step?.iD ?? step?.Id ?? step?.id).toLowerCase()];
      if (flag) flags[flag] = true;
    }
    byId[id] = flags;
  }
  return byId;
}

export const kindByFlags = (flags: Flags): TieKind => FLAGGED.find((flag) => flags[flag]) ?? '';

const hasSoured = (kind: TieKind, tier: Tier | ''): boolean =>
  tier === 'sour' && (kind === 'partner' || kind === 'best');

const hasCooled = (kind: TieKind, romance: number | undefined): boolean =>
  kind === 'partner' && romance !== undefined && romance <= 0;

/** The game keeps a flag long after the feeling has gone, so the meters have the last word. */
export function kindOf(flags: Flags, tier: Tier | '', romance: number): TieKind {
  const named = kindByFlags(flags) || (BY_TIER[tier] ?? 'stranger');
  if (hasSoured(named, tier)) return 'rival';
  return hasCooled(named, romance) ? (AFTER_ROMANCE[tier] ?? 'stranger') : named;
}

/** Somebody under the same roof is at least a friend, unless they are a rival. */
export const asHousemate = (kind: TieKind): TieKind =>
  LESS_THAN_A_HOUSEMATE.includes(kind) ? 'friend' : kind;

export const isStale = (label: string, { tier, romance }: Tie): boolean =>
  hasSoured(proKind(label), tier) || hasCooled(proKind(label), romance);
