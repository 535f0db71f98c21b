import { icon } from '../../chatkit/thread/icon';
import { el } from '../../core/basics/dom';
import { msSince } from '../../core/basics/numbers';
import { around, isTextBox } from '../keyboard/boxes';
import { box, classes } from './page';
import { spin } from './states';

export type Tap = (tapped: HTMLElement) => void;

const DOUBLE_TAP_MS = 500;

/** Greys a control out. A listener of its own still hears taps, so that it can say why nothing happens. */
export function setDisabled(control: HTMLElement, disabled: boolean): void {
  control.classList.toggle('disabled', disabled);
  control.setAttribute('aria-disabled', String(disabled));
}

/** Shows a spinner in a button or an action row while its work is under way. */
export function setBusy(control: HTMLElement, busy: boolean): void {
  spin(control, busy);
  control.setAttribute('aria-busy', String(busy));
}

export const isBusy = (control: HTMLElement): boolean => control.classList.contains('busy');

/** Hears the taps on a control, except while it is greyed out or busy. */
export function onTap(control: HTMLElement, tap: Tap): void {
  control.addEventListener('click', () => {
    if (!control.matches('.disabled, .soon, .busy')) tap(control);
  });
}

/** Hears a double tap as one, where each tap would make another thing. */
export function onSingleTap(control: HTMLElement, tap: Tap): void {
  let tappedAt = Number.NEGATIVE_INFINITY;
  onTap(control, () => {
    const again = msSince(tappedAt) < DOUBLE_TAP_MS;
    tappedAt = Date.now();
    if (!again) tap(control);
  });
}

/** A double click is one press: its second half presses nothing that has come up under the pointer since the first. */
export function dropStrayClicks(scope: HTMLElement): void {
  let pressed: Element | null = null;
  const controlAt = ({ target }: Event) => around(target, 'button, [role="button"]') ?? (target as Element);
  // One that was drawn anew, like a plus sign, still is the same to the player.
  const isStray = (event: MouseEvent) => event.detail === 2 && !pressed?.isEqualNode(controlAt(event));
  scope.addEventListener(
    'mousedown',
    (event) => {
      // It would take the keyboard from the box of a dialog that has just opened.
      if (isStray(event) && !isTextBox(event.target)) event.preventDefault();
    },
    true,
  );
  scope.addEventListener(
    'click',
    (event) => {
      if (isStray(event)) event.stopImmediatePropagation();
      else pressed = controlAt(event);
    },
    true,
  );
}

/** For a control that holds buttons, and so cannot be one: lets the keyboard and screen readers press it. */
export function actAsButton(control: HTMLElement): void {
  control.setAttribute('role', 'button');
  control.tabIndex = 0;
  control.addEventListener('keydown', (event) => {
    if (event.target !== control || (event.key !== 'Enter' && event.key !== ' ')) return;
    event.preventDefault();
    // The game's view has no `click()`.
    control.dispatchEvent(new MouseEvent('click', { bubbles: true }));
  });
}

function wordButton(className: string, words: string, tap: Tap): HTMLElement {
  const control = el('button', className, words);
  onTap(control, tap);
  return control;
}

export const button = (words: string, tap: Tap, ...looks: ('quiet' | 'danger' | 'small')[]): HTMLElement =>
  wordButton(classes('btn', ...looks), words, tap);

export const textButton = (words: string, tap: Tap, look?: 'danger'): HTMLElement =>
  wordButton(classes('text-btn', look), words, tap);

export const actionRow = (words: string, tap: Tap, look?: 'strong' | 'danger'): HTMLElement =>
  wordButton(classes('act-row', look), words, tap);

/** An icon to press inside a row. `name` is its hover text and what a screen reader calls it. */
export function rowButton(iconName: string, name: string, tap: Tap): HTMLElement {
  const control = box('button', 'row-btn', [icon(iconName)]);
  control.title = name;
  control.setAttribute('aria-label', name);
  onTap(control, tap);
  return control;
}
