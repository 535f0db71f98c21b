/*
 * Fetches the game's relationship figures and the remembered text side by side and joins them in
 * one snapshot, with an empty text as the fallback when the memory lookup fails.
 */
import { orElse } from '../../../core/async';
import { isRecord } from '../../../core/basics/text';
import { callOn } from '../../../core/command';
import { services } from '../../../core/services';
import { relationshipSum, type Snapshot } from './rules';

async function latestMemory(by: string, other: string): Promise<string> {
  const data = (await services.HalcyraChat?.gameMemories?.(by, other))?.data;
  const people = isRecord(data) && Array.isArray(data.people) ? data.people.filter(isRecord) : [];
  // Ids are compared as strings, so a numeric 12 matches '12'. Nobody found, or an entry without
  // text, gives ''.
  return String(people.find(({ id }) => String(id) === other)?.text ?? '');
}

/** How the blocker stands with the other in the game: the two signs of making up in person. */
export async function blockSnapshot(by: string, other: string, background = false): Promise<Snapshot> {
  const [between, mem] = await Promise.all([
    callOn(background)('relationships.get_value_between', { owner_id: Number(by), target_id: Number(other) }),
    orElse(() => latestMemory(by, other), ''),
  ]);
  return { rel: relationshipSum(between?.stats), mem };
}
