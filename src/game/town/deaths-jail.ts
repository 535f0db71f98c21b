import { render } from '../../chrome/screens';
import { fresh, guarded, within } from '../../core/async';
import { isRecord, isZoi } from '../../core/basics/text';
import { call } from '../../core/command';
import { host, IN_GAME } from '../../core/host-env';
import { log } from '../../core/log';
import { session } from '../../core/session';
import { goneSet, noteDeath, onWorldReset, world } from './world';

/** A slow read never holds a text up for longer: the Zoi then counts as alive and free. */
const ANSWER_WITHIN_MS = 3000;
const JAIL_KEPT_MS = 60_000;

const jailAnswers = new Map<string, { at: number; jailed: boolean }>();

export function isGone(id: string, background = false): Promise<boolean> {
  const gone = goneSet(background).then((ids) => id in ids);
  return within(ANSWER_WITHIN_MS, gone, false);
}

async function readJailed(id: string): Promise<boolean> {
  const sameWorld = fresh(() => [world.gen]);
  const status = await call('crime.get_status', { entity_id: id });
  const jailed = Boolean(status?.serving_sentence);
  if (status && sameWorld()) jailAnswers.set(id, { at: Date.now(), jailed });
  return jailed;
}

/** By the last answer; never waits. */
export const knownJailed = (id: string): boolean => jailAnswers.get(id)?.jailed ?? false;

export async function isJailed(id: string): Promise<boolean> {
  const kept = jailAnswers.get(id);
  if (kept && Date.now() - kept.at < JAIL_KEPT_MS) return kept.jailed;
  return IN_GAME && within(ANSWER_WITHIN_MS, readJailed(id), false);
}

/** Takes any of the game's events: a death counts at once, without waiting for the next world read. */
function onDeath(event: unknown): void {
  if (!isRecord(event) || event.type !== 'game_event' || event.event !== 'zoi.died') return;
  const details = [event.params, event.payload, event.data].find(isRecord) ?? event;
  const id = String(details.entity_id);
  if (!isZoi(id) || (world.goneIds && id in world.goneIds)) return;
  const name = session.nameCache[id]?.trim() || 'Someone';
  noteDeath(id, name);
  log.info('dm', `a Zoi died: ${name}`, {
    id,
    reason: details.Reason ?? details.reason ?? '',
    ghost: Boolean(details.became_ghost),
  });
  render();
}

export function watchDeathsAndJail(): void {
  onWorldReset(() => jailAnswers.clear());
  const heard = (event: unknown) => guarded('dm', 'the death event', () => onDeath(event));
  guarded('dm', 'listening for deaths', () => host.inzoi?.trigger?.onActivated?.(heard));
}
