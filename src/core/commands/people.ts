import type { Component, Reflection } from './reflection';
import type { EntityId, Named, NoParams } from './shared';

/** A Zoi as the game describes one. */
export interface Character extends Named {
  entity_id?: EntityId;
  /** The full name. */
  name?: string;
  gender?: string;
  /** The life stage: "Child", "Youth", "Adult" and so on. One Zoi's own card calls it `growth_step`. */
  age_group?: string;
  growth_step?: string;
  is_married?: boolean;
  spouse_id?: EntityId | null;
  job_name?: string;
  job_rank_name?: string;
  has_career?: boolean;
  employable?: boolean;
  /** 0 or -1 for a Zoi without a household. */
  household_id?: EntityId | null;
  /** "StaticNpc" for the fixed townspeople. */
  group_type?: string;
  /** Set by the command gate on fields whose text the game has but could not give. */
  _notext?: Record<string, 1>;
}

/** Someone the played Zoi knows, whether or not their number is in the phone. */
export interface GameContact extends Named {
  entity_id?: number;
  /** Dots or blanks while there is no relationship yet. */
  relationship_label?: string;
  job_name?: string;
  job_rank_name?: string;
  current_site?: string;
  age_group_text?: string;
  is_married?: boolean;
  portrait_url?: string;
}

export interface HouseholdMember extends Named {
  entity_id?: EntityId;
  relationship_label?: string;
}

export interface Household {
  household_id?: number;
  members?: HouseholdMember[];
}

type OfZoi = { entity_id: number };

/** Who there is, and how each of them is doing. */
export interface PeopleCommands {
  'entity.get_character_info': { params: OfZoi; answer: Character };
  'entity.reflect': { params: OfZoi & { component?: Component }; answer: Reflection };
  /** The living, unless `alive_only` is false. Only the full list has the fixed townspeople. */
  'world.list_characters': {
    params: { limit: number; alive_only?: boolean };
    answer: { characters?: Character[] };
  };
  'contacts.get_all': { params: NoParams; answer: { contacts?: GameContact[] } };
  /** The played Zoi's household. */
  'household.get_members': { params: NoParams; answer: Household };
  /** The one command that takes the id as text. */
  'crime.get_status': { params: { entity_id: string }; answer: { serving_sentence?: boolean } };
  'emotion.get_current': { params: OfZoi; answer: { emotion?: string } };
  'career.get_work_status': { params: OfZoi; answer: { is_at_work?: boolean } };
  /** `routing` holds lines such as "bIsWorkingSchedule: true" and "SiteEventId: 12". */
  'schedule.diagnose': { params: OfZoi; answer: { has_schedule?: boolean; routing?: string } };
}
