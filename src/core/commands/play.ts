import type { EntityId, NoFields, NoParams } from './shared';

/** What a Zoi is doing. */
interface Interaction {
  interaction_bag_id?: string;
  playing?: boolean;
}

/** Who is played, and what they are doing. */
export interface PlayCommands {
  /** -1 while nobody is played. */
  'entity.get_possessed': { params: NoParams; answer: { entity_id?: EntityId } };
  'entity.possess': { params: { entity_id: number }; answer: NoFields };
  /** Of the played Zoi, unless it names another. */
  'interaction.get_current': { params: { entity_id?: number }; answer: Interaction };
  /** `queue_count` is how many wait behind the current one. */
  'interaction.get_queue': {
    params: NoParams;
    answer: { current?: Interaction | null; queue_count?: number };
  };
  /** Empties the played Zoi's whole queue. */
  'interaction.cancel': { params: NoParams; answer: NoFields };
}
