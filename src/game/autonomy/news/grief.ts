import { orElse } from '../../../core/async';
import { bgCall } from '../../../core/command';
import { goneSet } from '../../town/world';
import { listIn, relationshipsOf } from '../hooks';

const TICKS_A_DAY = 864e9;
const GRIEF_TAG = 'Dead_Close_Zoi';

interface Dead {
  id: string;
  name: string;
}

/** By row of the game's Buff table, which does not change while the game runs. */
const deadMoodRows = new Map<string, boolean>();

/** The Zoi's moods: which row each is, who caused it, and on which day. */
export async function buffsOf(id: string) {
  const answer = await bgCall('entity.reflect', { entity_id: Number(id), component: 'Buff' });
  return Object.values(answer?.buffs ?? {}).map((buff) => ({
    row: String(buff?.iD ?? ''),
    other: String(buff?.detail?.initiator?.value ?? ''),
    day: Math.floor((buff?.startTime ?? 0) / TICKS_A_DAY),
  }));
}

async function deadMoodRow(row: string): Promise<boolean> {
  if (!deadMoodRows.has(row)) {
    const answer = await bgCall('data.table_get', { alias: 'Buff', row });
    const tags = listIn(answer?.buffBasicInfo).flatMap((info) => listIn(info?.tags));
    deadMoodRows.set(row, tags.includes(GRIEF_TAG));
  }
  return deadMoodRows.get(row) === true;
}

/** The dead whom this Zoi is grieving. */
export const deathsOf = (zoi: string): Promise<(Dead & { day: number })[]> =>
  orElse(async () => {
    const [buffs, gone] = await Promise.all([buffsOf(zoi), goneSet(true)]);
    const deaths: (Dead & { day: number })[] = [];
    for (const { row, other, day } of buffs) {
      const name = gone[other];
      if (!row || name === undefined || deaths.some(({ id }) => id === other)) continue;
      if (await deadMoodRow(row)) deaths.push({ id: other, name, day });
    }
    return deaths;
  }, []);

/** The dead among this Zoi's relationships. */
export const deathTiesOf = (zoi: string): Promise<Dead[]> =>
  orElse(async () => {
    const [relationships, gone] = await Promise.all([relationshipsOf(zoi), goneSet(true)]);
    return relationships.flatMap(({ target_id }) => {
      const name = gone[String(target_id)];
      return name === undefined ? [] : { id: String(target_id), name };
    });
  }, []);
