import { render } from '../../chrome/screens';
import { msSince } from '../../core/basics/numbers';
import { isZoi } from '../../core/basics/text';
import { call } from '../../core/command';
import { PREVIEW } from '../../core/host-env';
import { learnName, session } from '../../core/session';
import { goneSet, world } from './world';

const NAME_ASK_GAP_MS = 600_000;

const nameAsked = new Map<string, number>();

/** The full name as the game tells it; empty when it does not. */
export async function nameFromGame(id: string): Promise<string> {
  const cached = session.nameCache[id];
  if (cached) return cached;
  return learnName(id, await call('entity.get_character_info', { entity_id: Number(id) }));
}

async function askName(id: string): Promise<void> {
  if (!world.landed) await goneSet().catch(() => {});
  if (world.aliveIds?.[id] && (await nameFromGame(id))) render();
}

/** Asks the game for a name that a screen lacks, and redraws when it comes. */
export function nameLater(id: string): void {
  if (PREVIEW || !isZoi(id)) return;
  if (msSince(nameAsked.get(id) ?? -Infinity) < NAME_ASK_GAP_MS) return;
  nameAsked.set(id, Date.now());
  askName(id).catch(() => {});
}
