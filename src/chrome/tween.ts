import { easeOut, nextFrame } from '../core/basics/frames';

/** How long after its time a tween is ended by force, because the view's frames may stall. */
const GUARD_MS = 250;
const FRAME_WAIT_MS = 50;
const LOOK_AGAIN_MS = 250;

function asksForLessMotion(): boolean {
  try {
    return matchMedia('(prefers-reduced-motion: reduce)').matches;
  } catch {
    return false;
  }
}

export const LESS_MOTION = asksForLessMotion();

/** The length of a motion that reduced motion takes away. */
export const motionMs = (ms: number): number => (LESS_MOTION ? 1 : ms);

export const SLIDE_MS = motionMs(320);
export const ZOOM_MS = motionMs(260);

export type Cancel = () => void;

/**
 * Every motion of the panel. The game's view cuts style transitions short when its layout changes, so
 * each frame is set from the clock. Cancelling stops it where it stands, without `done`.
 */
export function tween(ms: number, step: (k: number) => void, done?: () => void): Cancel {
  const startedAt = Date.now();
  let over = false;

  function cancel(): void {
    over = true;
    clearTimeout(guard);
  }
  function end(): void {
    cancel();
    step(1);
    done?.();
  }
  function frame(): void {
    if (over) return;
    const elapsed = Date.now() - startedAt;
    if (elapsed >= ms) {
      end();
      return;
    }
    step(easeOut(elapsed / ms));
    nextFrame(frame);
  }

  const guard = setTimeout(end, ms + GUARD_MS);
  step(0);
  nextFrame(frame);
  return cancel;
}

interface Motion {
  /** Cancels the one before, whose `done` never runs. */
  start(ms: number, step: (k: number) => void, done?: () => void): void;
  stop(): void;
  running(): boolean;
}

/** A place for one tween at a time. */
export function motion(animate = tween): Motion {
  let cancel: Cancel | null = null;
  function stop(): void {
    cancel?.();
    cancel = null;
  }
  return {
    stop,
    running: () => cancel !== null,
    start(ms, step, done) {
      stop();
      cancel = animate(ms, step, () => {
        cancel = null;
        done?.();
      });
    },
  };
}

/** What moves round and round, and how. */
const rounds = new Map<HTMLElement, () => void>();
let going = false;

function goRound(): void {
  let shows = false;
  for (const [part, pose] of rounds) {
    if (!document.body.contains(part)) rounds.delete(part);
    else if (!part.closest('.hidden')) {
      pose();
      shows = true;
    }
  }
  going = rounds.size > 0;
  if (shows) nextFrame(goRound, FRAME_WAIT_MS);
  else if (going) setTimeout(goRound, LOOK_AGAIN_MS);
}

/** Moves a part of the page for as long as it is there, until `stopMoving`. In each period `k` goes from 0 to 1. */
export function keepMoving(
  part: HTMLElement,
  periodMs: number,
  pose: (style: CSSStyleDeclaration, k: number) => void,
): void {
  rounds.set(part, () => pose(part.style, (Date.now() % periodMs) / periodMs));
  if (!going) goRound();
}

export const stopMoving = (part: HTMLElement): void => void rounds.delete(part);

/** From 0 to 1 and back. */
export const thereAndBack = (k: number): number => (1 - Math.cos(2 * Math.PI * k)) / 2;
