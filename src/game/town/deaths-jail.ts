/*
 * Tells whether a Zoi is dead or in jail, and takes in deaths as the game reports them. Jail
 * answers stay in one map, shared by `isJailed`, which may wait for the game, and `whyAway`, which
 * may not; deaths go into the world tables. `watchDeathsAndJail` ties the map to the world's
 * resets and starts the listening.
 */
import { render } from '../../chrome/screens';
import { isNoAnswer } from '../../core/answer';
import { fresh, guarded, within } from '../../core/async';
import { msSince } from '../../core/basics/numbers';
import { isRecord, isZoi } from '../../core/basics/text';
import { callOn } from '../../core/command';
import { host, IN_GAME } from '../../core/host-env';
import { zoiDied } from '../../core/lifecycle';
import { log } from '../../core/log';
import { session } from '../../core/session';
import { goneSet, knownGone, noteDeath, onWorldReset, world } from './world';

/** A slow read never holds a text up for longer: the Zoi then counts as alive and free. */
const ANSWER_WITHIN_MS = 3000;
const JAIL_KEPT_MS = 60_000;

interface JailAnswer {
  at: number;
  jailed: boolean;
}

const jailAnswers = new Map<string, JailAnswer>();

const isOld = ({ at }: JailAnswer): boolean => msSince(at) >= JAIL_KEPT_MS;

export function isGone(id: string, background = false): Promise<boolean> {
  const gone = goneSet(background).then((ids) => id in ids);
  return within(ANSWER_WITHIN_MS, gone, false);
}

/**
 * Keeps an answer only if it is a real one and the world was not reset meanwhile. A refusal gives
 * false but is not stored, so the next question asks again.
 */
async function readJailed(id: string, background = false): Promise<boolean> {
  const sameWorld = fresh(() => [world.gen]);
  const status = await callOn(background)('crime.get_status', { entity_id: id });
  const jailed = Boolean(status?.serving_sentence);
  if (status && !isNoAnswer(status) && sameWorld()) jailAnswers.set(id, { at: Date.now(), jailed });
  return jailed;
}

/** Why a Zoi is out of reach, by what is known; never waits. */
export function whyAway(id: string): 'gone' | 'jail' | null {
  if (knownGone(id)) return 'gone';
  // An old answer still counts here while a background read fetches the one for later calls.
  const kept = jailAnswers.get(id);
  if (!kept?.jailed) return null;
  // Nothing tells of a release.
  if (isOld(kept)) void readJailed(id, true);
  return 'jail';
}

export async function isJailed(id: string): Promise<boolean> {
  const kept = jailAnswers.get(id);
  if (kept && !isOld(kept)) return kept.jailed;
  // After 3 s the caller gets false, but the read goes on and can still fill the map.
  return IN_GAME && within(ANSWER_WITHIN_MS, readJailed(id), false);
}

/** Takes any of the game's events: a death counts at once, without waiting for the next world read. */
function onDeath(event: unknown): void {
  if (!isRecord(event) || event.type !== 'game_event' || event.event !== 'zoi.died') return;
  // The first of the three fields that holds a record wins; with none, the event itself is read.
  const details = [event.params, event.payload, event.data].find(isRecord) ?? event;
  const id = String(details.entity_id);
  // A death already in the world tables does not run the `zoiDied` handlers again.
  if (!isZoi(id) || (world.goneIds && id in world.goneIds)) return;
  const name = session.nameCache[id]?.trim() || 'Someone';
  noteDeath(id, name);
  zoiDied.run(id);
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
