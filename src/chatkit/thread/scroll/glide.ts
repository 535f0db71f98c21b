import { easeOut, nextFrame } from '../../../core/basics/frames';
import { clamp } from '../../../core/basics/numbers';
import { bottomOf, fromBottom, THERE_PX } from './chat-box';

/** The game's web view may stall animation frames, so no step waits longer than this for one. */
const FRAME_WAIT_MS = 50;
const OVERDUE_MS = 300;
const LOOK_AGAIN_MS = 80;
/** A longer way is cut to this many screens, so that it reads as one smooth move. */
const LONGEST_SCREENS = 3;

export interface Glide {
  toBottom: boolean;
  target: number;
  from: number;
  t0: number;
  ms: number;
  done?(): void;
}

/** Scrolling goes on when the view's frames stall. */
export const nextScrollFrame = (step: () => void): void => nextFrame(step, FRAME_WAIT_MS);

/** Moves a chat box, one glide at a time: a glide goes on only while its record is the current one. */
export function glider(box: HTMLElement, onChange: () => void) {
  let current: Glide | null = null;

  // Worked out anew for each frame: the bottom may grow on the way.
  const endOf = ({ toBottom, target }: Pick<Glide, 'toBottom' | 'target'>) =>
    toBottom ? bottomOf(box) : clamp(target, 0, bottomOf(box));

  function catchUp(): void {
    const left = fromBottom(box);
    if (!current && left > THERE_PX && left < box.clientHeight) to(null);
  }

  function finish(glide: Glide): void {
    if (current !== glide) return;
    current = null;
    box.scrollTop = endOf(glide);
    onChange();
    glide.done?.();
    if (glide.toBottom) setTimeout(catchUp, LOOK_AGAIN_MS);
  }

  function step(glide: Glide): void {
    if (current !== glide) return;
    const progress = (Date.now() - glide.t0) / glide.ms;
    if (progress >= 1) {
      finish(glide);
      return;
    }
    box.scrollTop = glide.from + (endOf(glide) - glide.from) * easeOut(progress);
    nextScrollFrame(() => step(glide));
  }

  function run(glide: Glide): void {
    if (current === glide) return;
    current = glide;
    nextScrollFrame(() => step(glide));
    setTimeout(() => finish(glide), glide.ms + OVERDUE_MS);
  }

  /** Null means the bottom. That glide runs even from the bottom, because new texts may not be laid out yet. */
  function to(target: number | null, done?: () => void): void {
    const aim = { toBottom: target === null, target: target ?? 0 };
    const goal = endOf(aim);
    const reach = LONGEST_SCREENS * box.clientHeight;
    const from = clamp(box.scrollTop, goal - reach, goal + reach);
    const distance = Math.abs(goal - from);
    if (!aim.toBottom && distance < THERE_PX) {
      current = null;
      box.scrollTop = goal;
      onChange();
      done?.();
      return;
    }
    if (from !== box.scrollTop) box.scrollTop = from;
    run({ ...aim, from, t0: Date.now(), ms: clamp(220 + 0.35 * distance, 260, 700), done });
    onChange();
  }

  return {
    to,
    /** Makes an earlier glide the current one again. */
    resume: run,
    current: () => current,
    stop(): void {
      current = null;
    },
  };
}
