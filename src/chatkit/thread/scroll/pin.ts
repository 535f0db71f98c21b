import { msSince } from '../../../core/basics/numbers';
import { bottomOf, fromBottom, THERE_PX } from './chat-box';
import { nextScrollFrame } from './glide';

const PIN_MS = 6000;
const EVERY_FRAME_MS = 600;
const LOOK_MS = 250;

/**
 * Holds a chat at its bottom while the layout settles and pictures load. Each hold belongs to one
 * generation and ends as soon as there is a newer one.
 */
export function pinner(box: HTMLElement, onChange: () => void) {
  let generation = 0;
  let holding = () => false;

  /** Ends every hold. The returned function is true until `letGo` is called again. */
  function letGo(): () => boolean {
    const mine = ++generation;
    return () => generation === mine;
  }

  function snap(): void {
    box.scrollTop = bottomOf(box);
    onChange();
  }

  function hold(): void {
    const stillMine = letGo();
    const since = Date.now();
    const within = (ms: number) => stillMine() && msSince(since) < ms;
    const everyFrame = () => {
      if (!within(EVERY_FRAME_MS)) return;
      snap();
      nextScrollFrame(everyFrame);
    };
    const look = () => {
      if (!within(PIN_MS)) return;
      if (fromBottom(box) > THERE_PX) snap();
      setTimeout(look, LOOK_MS);
    };
    holding = () => within(PIN_MS);
    nextScrollFrame(everyFrame);
    setTimeout(look, LOOK_MS);
  }

  box.addEventListener('load', () => holding() && snap(), true);
  return { hold, letGo };
}
