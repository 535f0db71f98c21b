// What `entity.reflect` answers: the game's own data of a Zoi, under its own field names. Where two
// spellings stand side by side, the game uses either.
import type { EntityId } from './shared';

interface Tag {
  value?: string;
  Value?: string;
}

/** Asked without a component. */
interface WholeEntity {
  /** Above 0 while the Zoi is in a vehicle. */
  vehicleContext?: { ridingVehicleEntityId?: number | { value?: number } };
  entityTags?: Tag[];
  EntityTags?: Tag[];
  tags?: unknown;
}

interface MobileMessage {
  /** The numbers in the phone, under keys such as "(Value=102)". It may be nested in a second `contactMap`. */
  contactMap?: Record<string, unknown>;
}

type CareerSlots = Record<
  string,
  { careerDtId?: string; CareerDtId?: string; jobDtId?: string; JobDtId?: string } | undefined
>;

interface Career {
  careerSlots?: CareerSlots;
  CareerSlots?: CareerSlots;
}

interface Relationship {
  /** By the other Zoi, as "102" or "(Value=102)". The list names the steps reached, such as "Friendship7". */
  relationshipMap?: Record<
    string,
    { bIsFamilyRelationship?: boolean; relationshipInfoList?: { iD?: string; Id?: string; id?: string }[] }
  >;
}

interface Buff {
  /** `iD` is a row of the "Buff" table, and `startTime` is in game ticks. */
  buffs?: Record<string, { iD?: string; startTime?: number; detail?: { initiator?: { value?: EntityId } } }>;
}

interface Trait {
  traitIdList?: string[];
  characteristics?: string[];
}

interface Perspective {
  /** Each from 0 to 100. */
  perspectives?: Record<string, { value?: number }>;
}

export type Component = 'MobileMessage' | 'Career' | 'Relationship' | 'Buff' | 'Trait' | 'Perspective';

/** Only the fields of the component that was asked for are there. */
export type Reflection = WholeEntity & MobileMessage & Career & Relationship & Buff & Trait & Perspective;
