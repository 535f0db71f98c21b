import { within } from './async';
import { DAY_MINUTES, msSince } from './basics/numbers';
import { pad2 } from './basics/text';
import { bgCall, callOn } from './command';
import type { Environment, GameSpeed } from './commands/town';
import { clockRead } from './lifecycle';
import { clock, type GameClock, session } from './session';
import { view } from './view';

const CLOCK_STALE_MS = 20_000;
const PAUSED_READ_GAP_MS = 5000;
const NEW_CLOCK_WITHIN_MS = 3000;

const reads = { clockAt: 0, pausedAt: 0, background: null as Promise<void> | null };

/** The game time as "HH:MM"; the device's own while the game's is unread. */
export function nowLabel(): string {
  if (clock.hour !== null) return `${pad2(clock.hour)}:${pad2(clock.minute ?? 0)}`;
  const now = new Date();
  return `${pad2(now.getHours())}:${pad2(now.getMinutes())}`;
}

/** "Tuesday 21:15", as the log and the memories say when; empty while the clock is unread. */
export const dayLabel = (): string =>
  clock.hour === null ? '' : `${clock.day_of_week} ${nowLabel()}`.trim();

export function minuteOf({ dayNum, hour, minute }: Partial<GameClock>): number | null {
  if (typeof hour !== 'number' || typeof dayNum !== 'number') return null;
  return dayNum * DAY_MINUTES + hour * 60 + (minute ?? 0);
}

/** The count that everything the Ruza do is measured in; null while the clock is unread. */
export const gameMinute = (): number | null => minuteOf(clock);

/**
 * Waits `ms` for work that needs the game, and gives what `giveUp` does when it takes longer. A paused game
 * answers nothing, and that is no fault: the wait then starts over.
 */
export function withinPlay<T>(ms: number, work: Promise<T>, giveUp: () => T): Promise<T> {
  return new Promise((settle, fail) => {
    let timer = setTimeout(look, ms);
    function look(): void {
      if (clock.paused) timer = setTimeout(look, ms);
      else settle(Promise.resolve().then(giveUp));
    }
    work.then(settle, fail).finally(() => clearTimeout(timer));
  });
}

function clockFields(state: Environment, hour: number): Partial<GameClock> {
  return {
    hour,
    minute: state.minute ?? 0,
    event: state.calendar_event ?? '',
    day_of_week: state.day_of_week ?? '',
    weather: state.weather ?? '',
    season: state.season ?? '',
    temperature: typeof state.temperature === 'number' ? state.temperature : null,
    night: Boolean(state.is_night_time),
    ...(typeof state.day === 'number' && { dayNum: state.day }),
    ...(typeof state.season_length === 'number' &&
      state.season_length > 0 && { seasonLen: state.season_length }),
  };
}

/** False when the answer says nothing about it. */
function takePaused(state: GameSpeed | null): boolean {
  if (typeof state?.paused !== 'boolean' && typeof state?.time_scale !== 'number') return false;
  session.clock.paused = state.paused === true || state.time_scale === 0;
  return true;
}

async function readClock(background: boolean): Promise<void> {
  const state = await callOn(background)('environment.get_state');
  if (!state) return;
  if (typeof state.hour === 'number') {
    reads.clockAt = Date.now();
    Object.assign(session.clock, clockFields(state, state.hour));
    clockRead.run();
  }
  if (takePaused(state) || msSince(reads.pausedAt) < PAUSED_READ_GAP_MS) return;
  reads.pausedAt = Date.now();
  void bgCall('environment.get_time').then(takePaused);
}

/** One read of the game clock; `front` when the player waits on it. Never rejects. */
export function refreshClock(front = false): Promise<void> {
  const shown = view.panelOpen || view.lockShown || view.coverShown;
  // A chat can hold the background line for long, and a clock on screen must not stop meanwhile.
  const stale = shown && msSince(reads.clockAt) > CLOCK_STALE_MS;
  if (front || stale || reads.clockAt === 0) return readClock(false);
  reads.background ??= readClock(true).finally(() => {
    reads.background = null;
  });
  return reads.background;
}

/** In another save it is another day, unknown until the next read. */
export function forgetDay(): void {
  session.clock.dayNum = null;
}

/** Just after a load the day is unknown. Whoever dates something then waits here first, but never for long. */
export async function newClock(): Promise<void> {
  if (session.ownerDoubted) await within(NEW_CLOCK_WITHIN_MS, refreshClock(true), undefined);
}
