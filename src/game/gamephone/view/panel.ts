import { closeMenu } from '../../../chatkit/thread/menu/menu';
import { dismissDialogs } from '../../../chrome/dialogs/dialog';
import { releaseField } from '../../../chrome/keyboard';
import { back, goHome } from '../../../chrome/nav';
import { editableRows } from '../../../chrome/nav/ports';
import { $ } from '../../../core/basics/dom';
import { toast } from '../../../core/command';
import { saveGame } from '../../../core/host-env';
import { log } from '../../../core/log';
import { session } from '../../../core/session';
import { view } from '../../../core/view';
import { hideLock } from '../../../screens/lock';
import { leaveChoice } from '../../provider/choice';
import { ownerInCar, ownerTooYoung } from '../barred';
import { visitNote, visitRefused, type WhyNotOpened } from '../diagnostics/visit';
import { lua, luaFresh } from '../lua/phone';
import { heartbeat } from '../ports';
import { alone, game } from '../state';
import { goAlone, pressHudPhone } from '../window/phone-window';
import { slidePanel, stopPanelMotion, zoomPanelOut } from './panel-motion';
import { layout } from './place';

export const CAR_TOAST_S = 4;

export const panel = { openedAt: 0 };

function sayNotReady(): void {
  const { report } = lua;
  log.info('phone', 'a tap did not open Nimbla', {
    open: game.open,
    rect: game.rect !== null,
    steady: game.steady,
    home: game.home,
    win: game.win !== null,
    lua: report && {
      fresh: luaFresh(),
      open: report.open,
      home: report.home,
      steady: report.steady,
      age_ms: Date.now() - report.at,
    },
    alone: alone.state ?? '',
    covered: view.gameBlocked,
  });
}

function sayTooYoung(): void {
  log.info('phone', 'too young for a phone; Nimbla does not open', { zoi: session.ownerId });
}

export function sayInCar(): void {
  log.info('phone', 'the Zoi is in a car; Nimbla does not open', { zoi: session.ownerId });
  toast('Nimbla stays closed while your Zoi is in a car.', CAR_TOAST_S);
}

/** The first that applies is the one that the log names. */
const REFUSALS: { reason: WhyNotOpened; applies(): boolean; say(): void }[] = [
  { reason: 'phone not seen', applies: () => !game.open, say: sayNotReady },
  { reason: 'phone not found', applies: () => !game.rect, say: sayNotReady },
  { reason: 'phone not settled', applies: () => !game.steady, say: sayNotReady },
  { reason: 'too young', applies: ownerTooYoung, say: sayTooYoung },
  { reason: 'in a car', applies: ownerInCar, say: sayInCar },
];

/** Swaps the panel in for the game's settled phone. False when it is refused; the log says why. */
export function openPanel(): boolean {
  // The Lua half and the page may both report one press.
  if (view.panelOpen) return true;
  const refusal = REFUSALS.find(({ applies }) => applies());
  if (refusal) {
    visitRefused(refusal.reason);
    refusal.say();
    return false;
  }
  visitNote('opens');
  panel.openedAt = Date.now();
  view.panelOpen = true;
  heartbeat.hbKick();
  goHome();
  goAlone();
  slidePanel('in');
  return true;
}

/** For a tap that is known to have hit the icon: it is not lost to a phone that never counts as settled. */
export function openWhereItIs(): void {
  game.steady = true;
  openPanel();
}

/** Takes the panel off the screen at once, saving nothing. */
export function dropPanel(): void {
  stopPanelMotion();
  view.panelOpen = false;
  alone.state = null;
  hideLock();
  layout();
}

/** Never takes the game's phone out: only `returnToPhone` does. */
export function closePanel(instant = false): void {
  if (!view.panelOpen || (alone.state === 'leaving' && !instant)) return;
  editableRows.commitEdits($('panel'));
  releaseField();
  closeMenu();
  dismissDialogs();
  leaveChoice();
  saveGame();
  if (instant) dropPanel();
  else if (!alone.state) zoomPanelOut(dropPanel);
  else {
    alone.state = 'leaving';
    slidePanel('out', dropPanel);
  }
}

/** Back from the hub: the panel slides out while the game's phone slides back in. */
export function returnToPhone(): void {
  const phoneAway = alone.state === 'alone' || (alone.state === 'closing' && !game.open);
  // Closed first, so that the returning phone is not taken for the player opening it over the panel.
  closePanel();
  if (phoneAway) void pressHudPhone();
}

/** The round button on the panel's corner. */
export function pressCorner(): void {
  if (view.lockShown) returnToPhone();
  else back();
}
