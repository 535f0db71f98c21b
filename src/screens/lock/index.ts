/** Swapping the played Zoi is picking up someone else's phone. Nothing changes until the lock hides it. */

import { render } from '../../chrome/screens';
import { LOCK_FADE_MS, sheet, slideAwayMs } from '../../chrome/sheet';
import { fillLockTop } from '../../chrome/sheet/clock-line';
import { paintStrips } from '../../chrome/theme/wallpaper';
import { motion } from '../../chrome/tween';
import { $ } from '../../core/basics/dom';
import { knownOwnerName } from '../../core/session';
import { onTimer } from '../../core/timers';
import { view } from '../../core/view';
import { monogram, ownerPortrait, showPortrait } from '../../world/portraits/face';
import { goTo } from '../messages/go-to';
import { clearNotes, drawNotes, keepEvent, targetOfRow } from './notes';
import { pickWallpaper } from './wall';

/** The lock can be opened this long after it came up, whether the new phone has loaded or not. */
const LOCK_WAIT_MS = 2500;
/** A swap goes on after this long even when the fade was cut short. */
const COVERED_BY_MS = LOCK_FADE_MS + 150;

type Phase = 'hidden' | 'blank' | 'named' | 'ready';

const lockSheet = sheet('lock');
const faceFade = motion();

const lock = {
  /** The number of the current swap. A later step that carries another does nothing. */
  token: 0,
  phase: 'hidden' as Phase,
  waitTimer: undefined as ReturnType<typeof setTimeout> | undefined,
};

function enter(phase: Phase): void {
  lock.phase = phase;
  view.lockShown = phase !== 'hidden';
  $('lock-hint').classList.toggle('dim', phase !== 'ready');
}

function voidTheSwap(): void {
  lock.token++;
  clearTimeout(lock.waitTimer);
  lockSheet.halt();
  faceFade.stop();
}

function fadeFace(k: number): void {
  $('lock-info').style.opacity = String(k);
}

/** Raises the lock for a new owner, and gives the swap's token once nothing shows through. */
export function lockStart(): Promise<number> {
  const alreadyUp = view.lockShown;
  voidTheSwap();
  const { token } = lock;
  pickWallpaper(alreadyUp);
  enter('blank');
  fillLockTop();
  fadeFace(0);
  clearNotes();
  lockSheet.show();
  lock.waitTimer = setTimeout(lockFill, LOCK_WAIT_MS, token);
  if (alreadyUp) return Promise.resolve(token);
  return new Promise((covered) => {
    lockSheet.moving.start(LOCK_FADE_MS, lockSheet.fade, () => covered(token));
    setTimeout(covered, COVERED_BY_MS, token);
  });
}

function writeName(): void {
  const name = knownOwnerName();
  $('lock-name').textContent = name || 'Your Zoi';
  $('lock-mono').textContent = monogram(name);
}

/** The portraits of a save that has just loaded may arrive after it went up. */
export function lockPortrait(): void {
  if (view.lockShown) showPortrait($<HTMLImageElement>('lock-photo'), ownerPortrait());
}

/** Fades the new owner's face and name in, while their phone is still loading. */
export function lockPreview(token: number): void {
  if (token !== lock.token || lock.phase !== 'blank') return;
  enter('named');
  writeName();
  lockPortrait();
  faceFade.start(LOCK_FADE_MS, fadeFace);
}

/** The owner's name may be learned after it went up. */
export function lockRename(): void {
  if (lock.phase === 'ready') writeName();
}

/** Puts the notes in and lets the player open it. */
export function lockFill(token: number): void {
  if (token !== lock.token || lock.phase === 'ready' || lock.phase === 'hidden') return;
  lockPreview(token);
  enter('ready');
  clearTimeout(lock.waitTimer);
  fillLockTop();
  lockRename();
  drawNotes();
}

function lockTick(): void {
  fillLockTop();
  if (lock.phase === 'ready') keepEvent();
}

export function hideLock(): void {
  voidTheSwap();
  enter('hidden');
  void paintStrips(null, 0);
  lockSheet.hide();
}

function lockOpen(from: number): void {
  render();
  void paintStrips(null, slideAwayMs(from));
  lockSheet.slideAway(from, hideLock);
}

export function installLock(): void {
  onTimer('lock clock', lockTick, () => view.lockShown);
  lockSheet.listen({
    mayDrag: () => lock.phase === 'ready',
    onSwipe: lockOpen,
    onTap(pressed) {
      const target = targetOfRow(pressed);
      if (target) goTo(target, false);
      lockOpen(0);
    },
  });
}
