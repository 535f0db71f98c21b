/** The script's part of the call screens' motion; the keyframes are in motion.css. */
import { LESS_MOTION } from '../../../chrome/tween';

const GHOST_MS = 300;

/** Plays the class's animation from its start, even if the element wears it already. */
export function replay(element: HTMLElement, className: string): void {
  element.classList.remove(className);
  void element.offsetWidth;
  element.classList.add(className);
}

export function flash(element: HTMLElement, className: string, ms: number): void {
  if (LESS_MOTION) return;
  replay(element, className);
  setTimeout(() => element.classList.remove(className), ms);
}

/** A copy holds the controls in place while they fade. False when there is nothing to fade. */
export function leaveGhost(controls: HTMLElement, phaseClass: string): boolean {
  if (LESS_MOTION || !controls.offsetHeight) return false;
  const ghost = controls.cloneNode(true) as HTMLElement;
  for (const part of [ghost, ...Array.from(ghost.querySelectorAll('[id]'))]) part.removeAttribute('id');
  ghost.classList.remove('cl-in');
  ghost.classList.add('cl-ghost', phaseClass);
  controls.after(ghost);
  setTimeout(() => ghost.remove(), GHOST_MS);
  return true;
}
