import { setHidden, setText } from '../../core/basics/dom';
import { keepMoving, stopMoving } from '../tween';

const TURN_MS = 900;

/** Puts a spinner before the words of a control or a line. It is no element, so it takes its turn from a variable. */
export function spin(part: HTMLElement, on: boolean): void {
  part.classList.toggle('busy', on);
  if (on) keepMoving(part, TURN_MS, (style, k) => style.setProperty('--turned', `${360 * k}deg`));
  else stopMoving(part);
}

/** Says what came of an action in a `status-line`, which is hidden while it is empty. */
export function setStatus(line: HTMLElement, words: string, look?: 'good' | 'bad' | 'busy'): void {
  for (const name of ['good', 'bad']) line.classList.toggle(name, name === look);
  spin(line, look === 'busy');
  setHidden(line, !words);
  setText(line, words);
}
