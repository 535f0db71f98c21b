import { route } from '../../../chrome/screens';
import type { GameWindow } from '../../../core/commands/ui';
import { log } from '../../../core/log';
import { view } from '../../../core/view';
import { neverReportedCheck } from '../diagnostics/icon-status';
import { selfMountCheck } from '../diagnostics/lua-mount';
import { drawDiag, noteLookStart, noteTiming } from '../diagnostics/readouts';
import { visitCovered, visitEnd, visitFound, visitLua, visitStart } from '../diagnostics/visit';
import { lua, luaBrief, readLuaPhone, usableReport, useLuaPhone } from '../lua/phone';
import type { LuaReport } from '../lua/report';
import { scaled } from '../rect';
import { alone, BASE_WIDTH, game, leaveHome, measured, settled, taps, tracking } from '../state';
import { closePanel, openPanel, openWhereItIs } from '../view/panel';
import { layout } from '../view/place';
import { hasNewTap, luaTapCheck, spendTaps } from '../ways-in/lua-taps';
import { openPending } from '../ways-in/open-from';
import { listWindows } from '../window/game-ui';
import { type PutAwayMove, putAwayMove, waitingTapMove, worthFollowing } from '../window/look-rules';
import { pressClose } from '../window/phone-window';
import {
  CHEAT_BOX,
  coverList,
  guideBoxUp,
  PHONE,
  signature,
  type WindowList,
  windowOfType,
  windowsAbove,
} from '../window/windows';
import { forgetApps, measureDue, measurePhone, sayOnce } from './measuring';
import { overNimbla } from './over-panel';
import { onGamePhoneOpened } from './phone-opened';

async function gather(): Promise<WindowList | null> {
  const startedAt = Date.now();
  noteLookStart(startedAt);
  const [list] = await Promise.all([listWindows(), readLuaPhone()]);
  noteTiming('list', Date.now() - startedAt);
  if (view.panelOpen && route.screen === 'dev') drawDiag();
  return list;
}

/** The phone that the panel took the place of is away, and cannot be measured at the new resolution. */
function resizeAlone(by: number): void {
  alone.rect = alone.rect && scaled(alone.rect, by);
  alone.xRect = alone.xRect && scaled(alone.xRect, by);
}

function noteScreen(list: WindowList): void {
  if (windowOfType(list, CHEAT_BOX)) game.cheatAt = Date.now();
  const width = list.screen?.[0] || BASE_WIDTH;
  if (width !== game.sw) resizeAlone(width / game.sw);
  game.sw = width;
  game.scale = (window.innerWidth || BASE_WIDTH) / game.sw;
}

function notePhoneOut(phone: GameWindow, list: WindowList): void {
  const justOut = !game.open;
  game.open = true;
  game.win = phone.window ?? null;
  if (justOut) {
    game.openedAt = Date.now();
    visitStart(list);
    onGamePhoneOpened();
  }
  visitLua();
}

function notePhoneGone(): void {
  visitEnd();
  Object.assign(game, { open: false, win: null, steady: false, seen: null });
  leaveHome();
  forgetApps();
  // A counted tap never grows too old, and would open the app whenever the phone next came out.
  if (taps.pending?.counted) taps.pending = null;
  spendTaps(lua.report);
}

const PUT_AWAY: Record<PutAwayMove, () => void> = {
  'stand alone'() {
    alone.state = 'alone';
    log.debug('phone', 'Nimbla stands alone');
  },
  'close at once': () => closePanel(true),
  'put away again'() {
    log.debug(
      'phone',
      'the game phone came back right after Nimbla opened (a second tap); putting it away again',
    );
    pressClose(1);
  },
  'give way'() {
    log.info('phone', 'game phone opened over Nimbla; closing Nimbla');
    closePanel();
  },
  'press again'() {
    const press = alone.presses + 1;
    log.debug('phone', 'the game phone is still out under Nimbla: its close is pressed again', { press });
    pressClose(press);
  },
};

/** Notes what covers the phone. False when its icon can be reached. */
function covered(phone: GameWindow, list: WindowList, report: LuaReport | null): boolean {
  if (guideBoxUp(list)) {
    const windows = windowsAbove(list, phone).join(', ');
    sayOnce('the guide box is up: it does not count as covering the phone', { windows });
  }
  const above = coverList(list, phone).join(', ');
  if (!above) return false;
  // The game hands a click to the icon only when nothing covers it, so a new tap wins over the window list.
  if (report?.home && hasNewTap(report)) {
    const line =
      "failsafe: the phone counted as covered, but the game gave the click to Nimbla's icon; opening";
    log.info('icon', line, { above });
    return false;
  }
  visitCovered(above, lua.report?.taps ?? -1);
  Object.assign(game, { coveredAt: Date.now(), coveredBy: above });
  leaveHome();
  return true;
}

/** Opens the panel for a notification tap, or a press on the icon, that had to wait for the phone. */
function finishWaitingTaps(byLua: boolean): void {
  layout();
  if (settled()) openPending();
  const move = taps.pending && waitingTapMove(taps.pending, tracking(), byLua);
  if (!move) return;
  taps.pending = null;
  if (move === 'open') openPanel();
  if (move === 'open unsettled') {
    log.info('icon', 'failsafe: the phone never counted as settled; opening where it is', {
      lua: luaBrief(),
    });
    openWhereItIs();
  }
}

function followByReport(report: LuaReport): void {
  useLuaPhone(report);
  visitFound('lua');
  finishWaitingTaps(true);
  if (game.home) luaTapCheck(report);
}

async function followByMeasuring(sig: string): Promise<void> {
  if (measured.homeSig !== null && sig !== measured.homeSig) {
    // The phone has left its home screen: the tile goes now, not when the measurement confirms it.
    game.home = false;
    layout();
  }
  if (!measureDue(sig)) return;
  await measurePhone(sig);
  finishWaitingTaps(false);
}

async function follow(phone: GameWindow, list: WindowList): Promise<void> {
  const report = usableReport();
  if (covered(phone, list, report)) return;
  if (report) followByReport(report);
  else await followByMeasuring(signature(phone));
}

/** One look at the game: is its phone out, what does that mean for the panel, and where is the icon? */
export async function look(): Promise<void> {
  const list = await gather();
  if (!list) return;
  void neverReportedCheck();
  selfMountCheck(list);
  noteScreen(list);
  if (overNimbla(list)) return;

  const phone = windowOfType(list, PHONE);
  if (phone) notePhoneOut(phone, list);
  else notePhoneGone();

  const move = putAwayMove(tracking());
  if (move) PUT_AWAY[move]();
  if (phone && worthFollowing(tracking())) await follow(phone, list);
  layout();
}
