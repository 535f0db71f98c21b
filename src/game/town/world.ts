import { render } from '../../chrome/screens';
import { fresh } from '../../core/async';
import { msSince } from '../../core/basics/numbers';
import { errorText, isZoi } from '../../core/basics/text';
import { callOn } from '../../core/command';
import type { Character } from '../../core/commands/people';
import { IN_GAME, saveGame } from '../../core/host-env';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { learnName, session } from '../../core/session';
import { NO_PHONE, ROMANCE_AGES, sameAgeSide } from '../../world/ages';
import { retakePortrait } from '../portraits/sync';
import { emptyTables, readTables, type WorldTables } from './world-tables';

const GONE_MS = 120_000;
const LIST_LIMIT = 5000;

type Gone = Record<string, string>;

interface Read {
  background: boolean;
  result: Promise<Gone>;
  /** The foreground read that took over from this one. */
  newer?: Read;
}

const state = { ...emptyTables(), landed: false, landedAt: 0, gen: 0 };

/** Who is alive, how old, married, employed and housed in the loaded save, as last read. Never waits. */
export const world: Readonly<WorldTables & { landed: boolean; gen: number }> = state;

let inFlight: Read | null = null;
const resetHooks: (() => void)[] = [];

/** False while the stage is unread. Callers that must say no until then also ask `ageKnown`. */
export const tooYoung = (id: string | number | null): boolean =>
  NO_PHONE.includes(state.ageById[String(id)] ?? '');

/** By the last read; never waits. */
export const knownGone = (id: string): boolean => id in (state.goneIds ?? {});

export const ageKnown = (id: string): boolean => id in state.ageById;

export function romanceAgesOk(a: string, b: string): boolean {
  const stages = [a, b].map((id) => state.ageById[id] ?? '');
  return stages.every((stage) => ROMANCE_AGES.includes(stage)) && sameAgeSide(stages);
}

export const isMarriedPair = (a: string, b: string): boolean =>
  state.spouseIds[a] === String(b) || state.spouseIds[b] === String(a);

export const housemates = (id: string): string[] =>
  (state.homeMembers[state.homeOf[id] ?? ''] ?? []).filter((member) => member !== id);

/** The game's death event, between two reads. */
export function noteDeath(id: string, name: string): void {
  state.goneIds = { ...state.goneIds, [id]: name };
}

/** For tables that other files keep about the loaded save's world. */
export function onWorldReset(hook: () => void): void {
  resetHooks.push(hook);
}

export function worldReset(): void {
  Object.assign(state, emptyTables(), { landed: false, landedAt: 0, gen: state.gen + 1 });
  inFlight = null;
  for (const hook of resetHooks) hook();
}

function noteNewStage(id: string, from: string, to: string): void {
  log.info('portraits', 'a Zoi changed life stage; their picture is read again', { id, from, to });
  if (isZoi(id)) services.HalcyraVoice?.onMilestone?.(id, 'LifeStage', '', { step: to });
  retakePortrait(id);
  render();
}

function noteName(zoi: Character): void {
  const id = String(zoi.entity_id);
  const name = learnName(id, zoi);
  // Ids repeat across saves, so a known person's name may be somebody else's by now.
  const known = session.known[id];
  if (known && name) known.name = name;
}

function land(living: Character[], everyone: Character[]): Gone {
  const earlier = { ...state };
  const tables = readTables(living, everyone, earlier);
  const goneIds = Object.keys(tables.goneIds);
  Object.assign(state, tables, { landed: true, landedAt: Date.now() });
  for (const zoi of living) noteName(zoi);
  for (const [id, stage] of Object.entries(tables.ageById)) {
    const before = earlier.ageById[id];
    if (before && before !== stage) noteNewStage(id, before, stage);
  }
  if (!earlier.goneIds || Object.keys(earlier.goneIds).length !== goneIds.length) {
    log.info('dm', `deceased Ruza known: ${goneIds.length}`);
  }
  if (services.HalcyraVoice?.forgetGone?.(goneIds)) saveGame();
  return tables.goneIds;
}

async function readWorld(read: Omit<Read, 'result'>): Promise<Gone> {
  const sameSave = fresh(() => [state.gen]);
  const list = async (more = {}) => {
    const params = { limit: LIST_LIMIT, ...more };
    return (await callOn(read.background)('world.list_characters', params))?.characters;
  };
  const [living, everyone] = await Promise.all([list(), list({ alive_only: false })]);
  if (!sameSave()) return {};
  if (read.newer) return read.newer.result;
  inFlight = null;
  try {
    // Nobody is taken for dead on a failed read.
    if (living?.length && everyone?.length) return land(living, everyone);
  } catch (error) {
    log.warn('dm', 'could not read who is alive', { error: errorText(error) });
  }
  return state.goneIds ?? {};
}

/** The next ask reads the world again. */
export function outdateWorld(): void {
  state.landedAt = 0;
}

/** Id to name of the Ruza who have died, read at most every two minutes. Never rejects. */
export function goneSet(background = false): Promise<Gone> {
  if (!IN_GAME) return Promise.resolve({});
  if (state.goneIds && state.landed && msSince(state.landedAt) < GONE_MS)
    return Promise.resolve(state.goneIds);
  // The background line may stand still while the player waits, so a foreground caller never joins it.
  if (inFlight && (background || !inFlight.background)) return inFlight.result;
  const started = { background };
  const read: Read = Object.assign(started, { result: readWorld(started) });
  if (inFlight) inFlight.newer = read;
  inFlight = read;
  return read.result;
}
