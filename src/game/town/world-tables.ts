import { fullName } from '../../core/basics/text';
import type { Character } from '../../core/commands/people';

export interface Job {
  name: string;
  rank?: string;
  student?: boolean;
}

export interface WorldTables {
  /** Id to name of the Ruza who have died; null until a read lands. */
  goneIds: Record<string, string> | null;
  /** Everyone present, the fixed townspeople included; null until a read lands. */
  aliveIds: Record<string, 1> | null;
  ageById: Record<string, string>;
  marriedIds: Record<string, boolean>;
  spouseIds: Record<string, string>;
  /** Null when the game says "no career"; absent while it is not known. */
  jobIds: Record<string, Job | null>;
  /** The household's id, or "" for a Zoi who has none. */
  homeOf: Record<string, string>;
  homeMembers: Record<string, string[]>;
}

export const emptyTables = (): WorldTables => ({
  goneIds: null,
  aliveIds: null,
  ageById: {},
  marriedIds: {},
  spouseIds: {},
  jobIds: {},
  homeOf: {},
  homeMembers: {},
});

/** Undefined when the entry does not settle it. */
function jobOf(zoi: Character): Job | null | undefined {
  if (zoi.job_name) return { name: zoi.job_name, rank: zoi.job_rank_name ?? '' };
  if (zoi.has_career === false) return null;
  if (zoi._notext?.job_name) return { name: '', rank: '' };
  if (zoi.has_career === true && zoi.employable === false) return { name: '', student: true };
  return undefined;
}

function noteHome(tables: WorldTables, id: string, given: Character['household_id']): void {
  const household = Number(given ?? Number.NaN);
  if (Number.isNaN(household)) return;
  tables.homeOf[id] = household > 0 ? String(household) : '';
  if (household > 0) tables.homeMembers[household] = [...(tables.homeMembers[household] ?? []), id];
}

/**
 * The game has no flag for death: whoever the full list holds and the living list leaves out is gone,
 * except the fixed townspeople, who are never in the living list. Ages, marriages and jobs that the
 * answer does not settle keep their earlier value.
 */
export function readTables(living: Character[], everyone: Character[], earlier: WorldTables) {
  const aliveIds: Record<string, 1> = {};
  const goneIds: Record<string, string> = {};
  const { ageById, marriedIds, jobIds } = earlier;
  const tables = {
    ...emptyTables(),
    aliveIds,
    goneIds,
    ageById: { ...ageById },
    marriedIds: { ...marriedIds },
    jobIds: { ...jobIds },
  };
  for (const zoi of living) {
    const id = String(zoi.entity_id);
    const job = jobOf(zoi);
    aliveIds[id] = 1;
    if (zoi.age_group) tables.ageById[id] = zoi.age_group;
    if (typeof zoi.is_married === 'boolean') tables.marriedIds[id] = zoi.is_married;
    if (zoi.spouse_id) tables.spouseIds[id] = String(zoi.spouse_id);
    if (job !== undefined) tables.jobIds[id] = job;
    noteHome(tables, id, zoi.household_id);
  }
  for (const zoi of everyone) {
    const id = String(zoi.entity_id);
    if (zoi.group_type === 'StaticNpc') aliveIds[id] = 1;
    else if (!aliveIds[id]) goneIds[id] = fullName(zoi) || 'Someone';
  }
  return tables;
}
