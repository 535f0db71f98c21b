import { msSince } from '../../../core/basics/numbers';
import { log } from '../../../core/log';
import { view } from '../../../core/view';
import { visitNote, visitRefused } from '../diagnostics/visit';
import type { LuaReport } from '../lua/report';
import { alone, game, settled, taps } from '../state';
import { dropPanel, openPanel, openWhereItIs, panel } from '../view/panel';

/** A count that arrives this soon after the panel opened belongs to the press that opened it. */
const OPENING_GRACE_MS = 1500;
const SECOND_REFUSAL_MS = 8000;

const counter = {
  used: null as number | null,
  /** When the last report came that is surely younger than the panel's last opening. */
  at: 0,
  refusedAt: 0,
};

/** One that is read just after the press may have been written before it, unless it says that the phone is away. */
function noteHeard({ open, at }: LuaReport): void {
  if (!open || msSince(panel.openedAt, at) >= OPENING_GRACE_MS) counter.at = at;
}

/**
 * The first count seen is no tap, and neither is a lower one: the Lua half has started over. The press that opened the
 * panel may be counted too, and reported only when the phone is out again.
 */
export function hasNewTap(report: LuaReport): boolean {
  const { used, at } = counter;
  const comparable = used !== null && at >= panel.openedAt && report.taps >= used;
  if (!comparable) counter.used = report.taps;
  noteHeard(report);
  return comparable && report.taps > used;
}

/** Taps that landed on the phone on its way out must not open the app when it next comes out. */
export function spendTaps(report: LuaReport | null): void {
  if (!report || counter.used === null) return;
  counter.used = report.taps;
  noteHeard(report);
}

function startOver(): void {
  counter.refusedAt = 0;
  log.info('icon', 'failsafe: Nimbla was stuck as open; starting it over', {
    panelOpen: view.panelOpen,
    alone: alone.state,
    mode: view.mode,
  });
  dropPanel();
  if (game.rect) openWhereItIs();
}

/** A player who can tap the icon is not looking at the panel, whatever the records say. */
function tapWhileOpen(now: number): void {
  if (msSince(panel.openedAt, now) > OPENING_GRACE_MS) {
    visitRefused('Nimbla counted as open');
    if (view.mode !== 'panel' || msSince(counter.refusedAt, now) < SECOND_REFUSAL_MS) {
      startOver();
      return;
    }
    counter.refusedAt = now;
  }
  log.info('phone', 'a tap on the icon came while Nimbla counts as open; not used', {
    panelOpen: view.panelOpen,
    alone: alone.state ?? '',
    since_ms: alone.state && alone.since ? now - alone.since : -1,
  });
}

/** However far the Lua half's counter has moved, it is one tap. */
export function luaTapCheck(report: LuaReport): void {
  if (!hasNewTap(report)) return;
  counter.used = report.taps;
  visitNote('taps');
  const now = Date.now();
  if (view.panelOpen && alone.state === 'leaving') {
    taps.pending = { at: now, counted: false };
    log.info(
      'phone',
      'a tap on the icon while Nimbla is still closing; it opens again as soon as it has gone',
    );
  } else if (view.panelOpen || alone.state) {
    tapWhileOpen(now);
  } else {
    log.debug('input', 'the Lua half saw a tap on the icon', { steady: game.steady, home: game.home });
    if (settled()) openPanel();
    else taps.pending = { at: now, counted: true };
  }
}
