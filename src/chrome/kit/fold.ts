/*
 * Folds a card open or shut by tweening its height and opacity together with the turn of its
 * chevron. The inline styles last only as long as the movement; at rest, classes alone say whether
 * the card shows.
 */
import { isHidden, setHidden } from '../../core/basics/dom';
import { type Cancel, motionMs, tween } from '../tween';

const FOLD_MS = motionMs(240);
const AT_REST = { height: '', opacity: '', overflow: '' };

const running = new WeakMap<HTMLElement, Cancel>();

/** True also while it is still closing. */
export const isFolded = (card: HTMLElement): boolean => isHidden(card) || card.classList.contains('closing');

/** Opens or shuts a card under its section title, whose chevron turns along. */
export function foldCard(card: HTMLElement, chevron: HTMLElement, open: boolean): void {
  function rest(): void {
    Object.assign(card.style, AT_REST);
    chevron.style.transform = '';
    card.classList.remove('closing');
    setHidden(card, !open);
  }
  function pose(k: number): void {
    const shown = open ? k : 1 - k;
    Object.assign(card.style, {
      height: `${Math.round(full * shown)}px`,
      opacity: String(shown),
      overflow: 'hidden',
    });
    chevron.style.transform = `rotate(${Math.round(90 * shown)}deg)`;
  }
  // A fold that is still running is cancelled first, or two tweens would write the same styles.
  running.get(card)?.();
  card.classList.toggle('closing', !open);
  setHidden(card, false);
  // Opening measures the natural height, without what a cancelled fold left behind. Closing keeps
  // that height and so starts from where the card stands.
  if (open) card.style.height = '';
  const full = card.offsetHeight;
  // A card without a height, as in a screen that isn't displayed, has nothing to animate and goes
  // straight to its end state.
  if (full > 0) running.set(card, tween(FOLD_MS, pose, rest));
  else rest();
}
