import { msSince } from '../../../core/basics/numbers';
import type { Tracking, WaitingTap } from '../state';

const FAST_MS = 120;
const PANEL_MS = 600;
const IDLE_MS = 700;

const CLOSE_AGAIN_MS = 1500;
const CLOSE_TRIES = 4;
const SECOND_TAP_MS = 1500;

const PENDING_TAP_MS = 4000;
const LUA_SETTLE_MS = 800;

/** Fast only while something moves or the icon shows; under the panel it is enough to notice the phone. */
export function pollDelay({ game, alone, panelOpen }: Tracking): number {
  if (alone.state) return alone.state === 'closing' ? FAST_MS : PANEL_MS;
  if (!game.open) return IDLE_MS;
  return panelOpen ? PANEL_MS : FAST_MS;
}

export type PutAwayMove = 'stand alone' | 'close at once' | 'put away again' | 'give way' | 'press again';

/** What the game's phone being out, or gone, means for the panel. */
export function putAwayMove({ game, alone, panelOpen, now }: Tracking): PutAwayMove | null {
  switch (alone.state) {
    case null:
      return panelOpen && !game.open ? 'close at once' : null;
    case 'closing': {
      if (!game.open) return 'stand alone';
      const unheard = msSince(alone.pressAt, now) > CLOSE_AGAIN_MS && alone.presses < CLOSE_TRIES;
      return panelOpen && unheard ? 'press again' : null;
    }
    case 'alone':
      if (!game.open) return null;
      // A second tap on the icon lands on the game's phone while it slides away, and brings it back.
      return msSince(alone.since, now) < SECOND_TAP_MS ? 'put away again' : 'give way';
    case 'leaving':
      return null;
  }
}

/** A phone that is hidden under the panel, or on its way out from under it, needs no following. */
export function worthFollowing({ game, alone, panelOpen }: Tracking): boolean {
  const underPanel = alone.state === 'closing' || (alone.state === null && game.rect !== null);
  return game.open && !(panelOpen && underPanel);
}

type WaitingTapMove = 'open' | 'drop' | 'open unsettled';

/** `byLua`: this look took the phone's places from the Lua half's report. */
export function waitingTapMove(
  tap: WaitingTap,
  { game, panelOpen, now }: Tracking,
  byLua: boolean,
): WaitingTapMove | null {
  if (panelOpen || !game.rect) return null;
  const waited = msSince(tap.at, now);
  if (game.steady) return waited < PENDING_TAP_MS ? 'open' : 'drop';
  return byLua && tap.counted && game.home && waited > LUA_SETTLE_MS ? 'open unsettled' : null;
}
