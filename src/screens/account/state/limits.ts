import { route } from '../../../chrome/screens';
import { msSince } from '../../../core/basics/numbers';
import { farGame } from '../../ports';
import { accountHost, gameReport, keyKeeper, patLinked } from '../host';
import type { Usage } from '../rules/usage';
import { kdTake } from './key';
import { drawLinkRows, inSight } from './redraw';

const WAKE_GAP_MS = 5000;
const AFTER_HOLD_MS = 50;

const state = {
  usState: '' as '' | 'loading' | 'ok' | 'fail',
  /** The last answer that could be read. It stays on the page while the next is asked for. */
  usData: null as Usage | null,
  usSeq: 0,
  /** On this visit of the account page. */
  usAsked: false,
  /** Nobody could be asked, since the game was closed. */
  gameWasAway: false,
  usAt: 0,
};

export const limits: Readonly<typeof state> = state;

export function dropLimits(): void {
  Object.assign(state, { usState: '', usData: null, usAsked: false, usSeq: state.usSeq + 1 });
  drawLinkRows();
}

export function limitsVisited(): void {
  state.usAsked = false;
}

async function usageRefresh(): Promise<void> {
  const ask = ++state.usSeq;
  const newest = () => ask === state.usSeq;
  Object.assign(state, { usState: 'loading', usAt: Date.now() });
  drawLinkRows();
  const answer = await kdTake(accountHost.usage, newest).catch(() => null);
  if (!newest()) return;
  const usData = answer?.status === 200 && answer.body.messages ? answer.body : null;
  Object.assign(state, { usData, usState: usData ? 'ok' : 'fail', gameWasAway: !usData && farGame.away() });
  // The same answer may just have changed the tier's label in the game.
  if (usData?.tier) gameReport.reload();
  drawLinkRows();
}

const wanted = (): boolean => route.screen === 'patreon' && patLinked();

/**
 * Once a visit, and again when the game has opened meanwhile. It follows every redraw, since the phone learns only a
 * moment later that a key is set.
 */
export function usageEnsure(): void {
  const gameIsBack = state.gameWasAway && !farGame.away();
  if ((state.usAsked && !gameIsBack) || !wanted()) return;
  Object.assign(state, { usAsked: true, gameWasAway: false });
  const hold = keyKeeper.hbHold();
  if (hold > 0) setTimeout(() => wanted() && usageRefresh(), hold + AFTER_HOLD_MS);
  else void usageRefresh();
}

/** The player has come back to the app. */
export function limitsWake(): void {
  if (inSight('patreon') && patLinked() && msSince(state.usAt) > WAKE_GAP_MS) void usageRefresh();
}
