/** The lit hole. The dim around it is the ring's own shadow, so one element moves and the cut-out always fits. */
import { motion, type tween } from '../../../chrome/tween';
import { setHidden } from '../../../core/basics/dom';
import { between, type Hole, middleOf, sameHole } from './geometry';

export const SHOW_MS = 220;
const OPEN_MS = 320;
const CLOSE_MS = 200;
/** A smaller hole has no rainbow, so that a closing one leaves no dot of colour. */
const LEAST_BANDED = 28;

const px = (length: number): string => `${Math.round(length)}px`;

/** `dim` covers the panel while nothing is lit. */
export function createHole(ring: HTMLElement, dim: HTMLElement, animate: typeof tween) {
  const moving = motion(animate);
  let drawn: Hole | null = null;
  let goal: Hole | null = null;

  function paint(hole: Hole): void {
    const { x, y, w, h, r } = hole;
    drawn = hole;
    Object.assign(ring.style, {
      left: px(x),
      top: px(y),
      width: px(w),
      height: px(h),
      borderRadius: `${r}px`,
    });
    ring.classList.toggle('banded', Math.min(w, h) >= LEAST_BANDED);
    setHidden(ring, false);
    setHidden(dim, true);
  }

  function clearHole(): void {
    moving.stop();
    drawn = null;
    goal = null;
    setHidden(ring, true);
    setHidden(dim, false);
  }

  /** It glides from the last target, or opens out of the middle of this one. */
  function moveHole(hole: Hole): void {
    if (goal && sameHole(goal, hole)) return;
    goal = hole;
    const from = drawn ?? middleOf(hole);
    moving.start(drawn ? SHOW_MS : OPEN_MS, (k) => paint(between(from, hole, k)));
  }

  function closeHole(done: () => void): void {
    const from = drawn;
    const closed = () => {
      clearHole();
      done();
    };
    if (from) moving.start(CLOSE_MS, (k) => paint(between(from, middleOf(from), k)), closed);
    else closed();
  }

  return { moveHole, closeHole, clearHole };
}
