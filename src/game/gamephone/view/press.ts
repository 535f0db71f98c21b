/*
 * Turns mouse presses into openings of the panel. Once wirePresses has run, a press on the tile
 * opens it through the tile's own listeners, while a listener on the document takes a snapshot of
 * each press and runs the rescue that rescueFor picks, if any. Two rescues open nothing themselves
 * but leave the press in taps.pending.
 */
import { $, isHidden } from '../../../core/basics/dom';
import { msSince } from '../../../core/basics/numbers';
import { log } from '../../../core/log';
import { view } from '../../../core/view';
import { visitNote } from '../diagnostics/visit';
import { lua, usableReport, useLuaPhone } from '../lua/phone';
import { rounded } from '../rect';
import { alone, game, taps, tracking } from '../state';
import { kickPoll } from '../window/poll';
import { tileWhere } from '../window/spot';
import { openPanel, openWhereItIs } from './panel';
import { onIcon, type Press, type Rescue, rescueFor } from './press-rules';

/** The game hands the page its mouse events unevenly: a release may never come. */
const RELEASE_WAIT_MS = 250;
/** While its cheat box is up, and just after, the game takes every release away. */
const CHEAT_BOX_MS = 1500;

/**
 * The timer is set only while a press waits for its release; `tapped` marks that press as spent,
 * so a click after the timeout does not open the panel again.
 */
const tilePress = { tapped: false, timer: null as ReturnType<typeof setTimeout> | null };
/**
 * Handed to the rules with the next press, which may not open past a cover again until more than
 * 1500 ms later.
 */
let pastCoverAt = 0;

function inputState() {
  const tile = $('tile');
  const { left, top, width, height } = tile.getBoundingClientRect();
  return {
    mode: view.mode,
    tileHidden: isHidden(tile),
    tileRect: rounded([left, top, width, height]),
    opacity: tile.style.opacity,
    steady: game.steady,
    home: game.home,
    open: game.open,
    panelOpen: view.panelOpen,
    alone: alone.state ?? '',
    cheatAgo: game.cheatAt ? Date.now() - game.cheatAt : -1,
  };
}

/**
 * The class is read as an attribute because an SVG element's className is an object, not a string.
 */
function whereOf({ clientX, clientY, target }: MouseEvent) {
  const name = target instanceof Element ? target.id || target.getAttribute('class') : '';
  return { x: clientX, y: clientY, target: name ?? '' };
}

const RESCUE: Record<Rescue, (press: Press) => void> = {
  'open past the cover'({ now, report }) {
    pastCoverAt = now;
    log.info('icon', 'press on the icon while a window covers the phone; opening anyway', {
      above: game.coveredBy,
    });
    // The rule behind this rescue already requires a report, so this check only satisfies the
    // type.
    if (report) useLuaPhone(report);
    openWhereItIs();
  },
  'wait for the icon'({ now }) {
    taps.pending = { at: now, counted: false };
    log.debug('input', 'press where the icon is coming back; it opens as soon as the phone has settled');
  },
  'look now'({ now }) {
    // While this tap is pending, further presses arrive with tapWaiting set and do not pick 'look
    // now' again.
    taps.pending = { at: now, counted: false };
    const line =
      'press on the icon (as the Lua half sees it) before the app caught up; checking the phone now';
    log.debug('input', line);
    kickPoll();
  },
};

function onAnyPress(event: MouseEvent): void {
  log.debug('input', 'mouse down reached Nimbla', { ...inputState(), ...whereOf(event) });
  const press: Press = {
    ...tracking(),
    point: [event.clientX, event.clientY],
    mode: view.mode,
    blocked: view.gameBlocked,
    tile: tileWhere(),
    report: lua.report,
    reportUsable: usableReport() !== null,
    tapWaiting: taps.pending !== null,
    pastCoverAt,
  };
  // Counted even when the game is blocked or no rescue applies, as long as the panel is shut.
  if (!press.panelOpen && onIcon(press)) visitNote('presses');
  const rescue = rescueFor(press);
  if (rescue) RESCUE[rescue](press);
}

function stopWaitingForRelease(): void {
  if (tilePress.timer) clearTimeout(tilePress.timer);
  // A stale id here would keep the next press from resetting `tapped` and from starting its own
  // timer.
  tilePress.timer = null;
}

/** Opens the panel once for each press, by whichever of its events comes first. */
function tileTap(how?: string): void {
  if (tilePress.tapped) return;
  tilePress.tapped = true;
  stopWaitingForRelease();
  log.debug('input', how ? `tile tapped (${how})` : 'tile tapped', {
    open: game.open,
    rect: game.rect,
    steady: game.steady,
    panelOpen: view.panelOpen,
  });
  openPanel();
}

/**
 * A second press during the wait keeps the first deadline: presses at 0 and 200 ms still open at
 * 250. The text after the delay reaches tileTap as `how`.
 */
function onTilePress(): void {
  if (!tilePress.timer) tilePress.tapped = false;
  if (msSince(game.cheatAt) < CHEAT_BOX_MS) tileTap('press while the cheat box is open');
  else tilePress.timer ??= setTimeout(tileTap, RELEASE_WAIT_MS, 'release never arrived');
}

export function wirePresses(): void {
  // Capturing puts this ahead of the tile's own handler, so the snapshot shows how things stood
  // before that press opened anything.
  document.addEventListener('mousedown', onAnyPress, true);
  document.addEventListener(
    'mouseup',
    (event) => log.debug('input', 'mouse up reached Nimbla', whereOf(event)),
    true,
  );
  const tile = $('tile');
  tile.addEventListener('mousedown', onTilePress);
  tile.addEventListener('mouseup', stopWaitingForRelease);
  // The wrapper keeps the click event from being passed as `how`.
  tile.addEventListener('click', () => tileTap());
}
