/** On a slow start the hub is covered by the list of what it waits for. The cover may never stop the hub. */

import { welcomeAfter } from '../../chrome/nav/welcome';
import { render } from '../../chrome/screens';
import { LOCK_FADE_MS, sheet } from '../../chrome/sheet';
import { paintWall, randomWallpaper, type Wallpaper } from '../../chrome/theme/wallpaper';
import { motion } from '../../chrome/tween';
import { guarded } from '../../core/async';
import { $ } from '../../core/basics/dom';
import { msSince } from '../../core/basics/numbers';
import type { BootBrain } from '../../core/brain/mod/boot';
import { refreshClock } from '../../core/clock';
import { IN_GAME } from '../../core/host-env';
import { saveLoaded } from '../../core/lifecycle';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { onTimer } from '../../core/timers';
import { view } from '../../core/view';
import { askBoot, bootCap, bootHas, bootStep } from '../boot-steps';
import { drawCover, forgetPortrait } from './draw';

// Counted from the first step: a quicker start draws nothing, a longer one can be opened by hand, none lasts longer.
const BOOT_QUICK_MS = 1000;
const BOOT_LONG_MS = 8000;
const BOOT_MAX_MS = 30_000;

/**
 * Added so that the recheck lands past the first second and not just short of it: at an age of 400
 * ms it is set for 620 ms, and runs at about 1020.
 */
const RECHECK_SLACK_MS = 20;
const LOCK_NUDGE_MS = 560;
const NUDGE_HEIGHT = 0.07;
const WELCOME_AFTER_COVER_MS = 300;
const ZOI_CAP_MS = 8000;
const LUA_CAP_MS = 5000;

type Phase = 'waiting' | 'shown' | 'ended';

const coverSheet = sheet('boot');
const fadeIn = motion();

const cover = {
  phase: 'waiting' as Phase,
  shownAt: 0,
  wallpaper: null as Wallpaper | null,
  recheck: undefined as ReturnType<typeof setTimeout> | undefined,
  luaBegun: false,
};

/**
 * Phase changes after the start go through here, so that coverReload cannot stay set once the
 * cover has ended.
 */
function enter(phase: Phase): void {
  cover.phase = phase;
  if (phase === 'ended') view.coverReload = false;
}

/**
 * Zero means that no step has begun or the registry gave no answer. bootCheck stops there, before
 * an age is worked out from it.
 */
const firstStepAt = (): number => askBoot((registry) => registry.since()) ?? 0;
/**
 * A registry that gives no answer counts as unfinished.
 */
const finished = (): boolean => askBoot((registry) => registry.finished()) === true;
const age = (): number => msSince(firstStepAt());
const longWait = (): boolean => age() >= BOOT_LONG_MS;

const stepsForLog = () =>
  askBoot((registry) =>
    registry.steps().map(({ kind, state, note }) => `${kind}:${state}${note ? ` (${note})` : ''}`),
  ) ?? [];

function hide(): void {
  fadeIn.stop();
  coverSheet.hide();
  view.coverShown = false;
}

function show(registry: BootBrain): void {
  // Picked once and then kept, so a cover that starts over has the same wallpaper.
  cover.wallpaper ??= randomWallpaper();
  paintWall($('boot'), cover.wallpaper);
  enter('shown');
  view.coverShown = true;
  cover.shownAt = Date.now();
  drawCover(registry, longWait());
  coverSheet.show();
  fadeIn.start(LOCK_FADE_MS, coverSheet.fade);
  log.info('start', 'the start-up cover is up', { after_ms: age(), steps: stepsForLog() });
}

function end(from: number, why: 'done' | 'gave up' | 'opened by hand'): void {
  // Read before the phase changes. A cover that was never shown only becomes ended: it has nothing
  // to slide away and brings no welcome.
  const wasShown = cover.phase === 'shown';
  // Set before the slide begins, so that checks during the slide return early and cannot draw or
  // end the cover again.
  enter('ended');
  if (!wasShown) return;
  fadeIn.stop();
  // The hub is redrawn while still covered, so the slide uncovers its present state.
  guarded('start', 'redraw', render);
  const upMs = Date.now() - cover.shownAt;
  log.info('start', 'the start-up cover slid away', { why, up_ms: upMs, steps: stepsForLog() });
  coverSheet.slideAway(from, () => {
    hide();
    welcomeAfter(WELCOME_AFTER_COVER_MS);
  });
}

function giveUp(): void {
  log.warn('start', 'the start-up cover gave up waiting', { steps: stepsForLog() });
  end(0, 'gave up');
}

function stopRecheck(): void {
  clearTimeout(cover.recheck);
  cover.recheck = undefined;
}

function recheckIn(ms: number): void {
  // A recheck that is already waiting is kept. Its handle is cleared before bootCheck runs, or
  // else that check could not set another.
  cover.recheck ??= setTimeout(() => {
    stopRecheck();
    bootCheck();
  }, ms);
}

/**
 * The order matters. A finished list ends the cover at any age, and 30 s end it even if it was
 * never drawn. Under one second only a recheck is set. After that a shown cover is redrawn, and
 * one still waiting comes up only in panel mode; in tile mode it goes on waiting.
 */
function decide(registry: BootBrain): void {
  if (finished()) end(0, 'done');
  else if (age() >= BOOT_MAX_MS) giveUp();
  else if (age() < BOOT_QUICK_MS) recheckIn(BOOT_QUICK_MS - age() + RECHECK_SLACK_MS);
  else if (cover.phase === 'shown') drawCover(registry, longWait());
  else if (view.mode === 'panel') show(registry);
}

/** Shows, redraws or ends the cover, whichever is due. */
export function bootCheck(): void {
  const registry = services.HalcyraBoot;
  if (cover.phase === 'ended' || !registry || !firstStepAt()) return;
  try {
    decide(registry);
  } catch {
    // Ends at once, without the slide or the redraw, since the code that failed may be part of
    // them.
    enter('ended');
    hide();
  }
}

export function bootLua(): void {
  // luaBegun is not reset when the cover starts over, so this row begins once at most.
  if (!IN_GAME || cover.luaBegun) return;
  cover.luaBegun = true;
  bootStep('begin', 'lua', 'Waking the phone icon');
  bootCap('lua', LUA_CAP_MS, 'not yet');
}

/** Starts over for a save that loaded after the start. With the panel open the lock screen covers it instead. */
export function bootRestart(): void {
  // A load during a start that is still going leaves that start, its rows and its age as they are.
  const startIsOver = view.appReady && (cover.phase === 'ended' || finished());
  if (!startIsOver || !services.HalcyraBoot?.restart || view.panelOpen) return;
  hide();
  // A recheck left from the earlier start would keep recheckIn from setting one that fits the new
  // age.
  stopRecheck();
  forgetPortrait();
  enter('waiting');
  view.coverReload = true;
  askBoot((registry) => registry.restart?.());
  // The save has already loaded when this runs, so its row ends straight away. The zoi row begins
  // in the same turn, before the delayed check can take the list for finished.
  bootStep('begin', 'save', 'Reading your save');
  bootStep('done', 'save');
  bootStep('begin', 'zoi', 'Reading who you play');
  bootCap('zoi', ZOI_CAP_MS, 'not read');
  log.info('start', 'a save loaded: the cover starts over');
}

function hop(): void {
  if (coverSheet.moving.running()) return;
  // Half a sine wave: the cover is at rest at k = 0, highest at 0.5 with 0.07, and back at rest at
  // 1.
  coverSheet.moving.start(LOCK_NUDGE_MS, (k) => coverSheet.pose(NUDGE_HEIGHT * Math.sin(Math.PI * k)));
}

function mayDrag(press: Event): boolean {
  if (cover.phase !== 'shown') return false;
  // The press is taken over even if the drag is then refused and the cover only hops.
  press.preventDefault();
  if (longWait()) return true;
  hop();
  return false;
}

/**
 * What is due depends on the clock as well as on the rows. If no row changes, this is how a shown
 * cover notices that 8 s or 30 s have passed.
 */
function keepTime(): void {
  void refreshClock();
  bootCheck();
}

/** One row often ends just before the next begins, and in that gap the list only looks finished. */
function checkAfterChange(): void {
  setTimeout(bootCheck, 0);
}

export function installCover(): void {
  coverSheet.listen({
    mayDrag,
    onTap: () => end(0, 'opened by hand'),
    onSwipe: (from) => end(from, 'opened by hand'),
  });
  askBoot((registry) => registry.onChange(checkAfterChange));
  saveLoaded.on('restart the cover', bootRestart);
  // Needed for loads where bootRestart returns early. The test for the row keeps this from adding
  // a save row to a list that has none.
  saveLoaded.on('mark the save read', () => bootHas('save') && bootStep('done', 'save'));
  onTimer('start-up cover', keepTime, () => view.coverShown);
}
