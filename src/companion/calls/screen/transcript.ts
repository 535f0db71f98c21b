import { LESS_MOTION } from '../../../chrome/tween';
import { el } from '../../../core/basics/dom';
import { clamp, msSince } from '../../../core/basics/numbers';
import type { SpokenLine } from '../../link/protocol/calls';
import { replay } from './motion';

const GAP_PX = 8;
const NEAR_END_PX = 24;
const ABOVE_LONG_LINE_PX = 12;
const OWN_SCROLL_MS = 150;

const drawn = new WeakMap<HTMLElement, string[]>();

const bubblesIn = (box: HTMLElement) => Array.from(box.children) as HTMLElement[];

function riseIn(bubbles: HTMLElement[]): void {
  const newest = bubbles.pop();
  newest?.classList.add('cl-new');
  if (!newest || LESS_MOTION) return;
  const distance = `${newest.offsetHeight + GAP_PX}px`;
  for (const older of bubbles) {
    older.classList.remove('cl-new');
    older.style.setProperty('--shift', distance);
    replay(older, 'cl-shift');
  }
}

/** The next drawing is a first one, and so does not move. */
export function emptyLines(box: HTMLElement): void {
  drawn.delete(box);
  box.textContent = '';
}

/** Keeps the bubbles it has drawn, so that a redraw restarts no animation. True when the last line changed. */
export function drawLines(box: HTMLElement, lines: readonly SpokenLine[]): boolean {
  const before = drawn.get(box);
  const keys = lines.map(({ r, t }) => `${r}:${t}`);
  const kept = before?.every((key, at) => key === keys[at]) ? before.length : 0;
  if (kept === 0) box.textContent = '';
  box.append(...lines.slice(kept).map(({ r, t }) => el('div', `cl-line ${r === 'me' ? 'me' : 'zoi'}`, t)));
  drawn.set(box, keys);
  const changed = keys.length > kept && (kept > 0 || before?.[before.length - 1] !== keys[keys.length - 1]);
  if (before && changed) riseIn(bubblesIn(box));
  return changed;
}

/** Gives the drawing of a transcript that follows its newest line, until the player scrolls away from it. */
export function liveLines(box: HTMLElement): (lines: readonly SpokenLine[]) => void {
  const view = { pinned: true, scrolledAt: 0, height: 0 };
  const end = () => box.scrollHeight - box.clientHeight;

  box.addEventListener('scroll', () => {
    if (msSince(view.scrolledAt) > OWN_SCROLL_MS) view.pinned = end() - box.scrollTop < NEAR_END_PX;
  });

  return (lines) => {
    view.pinned ||= lines.length === 0;
    // The note line takes its room from the transcript.
    const moved = drawLines(box, lines) || box.clientHeight !== view.height;
    const newest = moved && view.pinned && bubblesIn(box).pop();
    view.height = box.clientHeight;
    if (!newest) return;
    // A long answer is read from its first word.
    const long = newest.offsetHeight > box.clientHeight - NEAR_END_PX;
    view.scrolledAt = Date.now();
    box.scrollTop = clamp(long ? newest.offsetTop - ABOVE_LONG_LINE_PX : end(), 0, end());
  };
}
