import type { BondKind } from '../records/conversation';
import type { EntityId, Named } from './shared';

/** By kind, each from -100 to 100. The game may add kinds of its own, and "Family" may have a `level`. */
export type RelationshipStats = Record<string, { value?: number; level?: number } | undefined>;

/** How the owner stands toward one other Zoi. */
export interface Relationship extends Named {
  target_id?: EntityId;
  is_family?: boolean;
  stats?: RelationshipStats;
}

type Between = { owner_id: number; target_id: number };

export interface RelationshipCommands {
  'relationships.list': { params: { owner_id: number }; answer: { relationships?: Relationship[] } };
  'relationships.get_value_between': { params: Between; answer: { stats?: RelationshipStats } };
  /** Writes both sides of the pair. As text, the answer reads "Set 1 stat(s)". */
  'relationships.set_value_between': {
    params: Between & { relationship_id: BondKind; Value: number };
    answer: { stats_set?: number } | string;
  };
}
