import { icon } from '../../chatkit/thread/icon';
import { el, setHidden } from '../../core/basics/dom';
import { actAsButton, onTap, setDisabled, type Tap } from './buttons';
import { box, type Child, classes } from './page';

export interface RowOptions {
  title: string;
  /** The line under the title. */
  sub?: string;
  /** The sub line is a warning. */
  warn?: boolean;
  /** Cuts the title and the sub line short, where they would wrap. */
  oneLine?: boolean;
  /** Before the words: a tile or an avatar. */
  lead?: Child;
  /** Under the words: a tag. */
  under?: Child;
  /** Across the foot of the row. */
  meter?: HTMLElement;
  value?: string;
  /** After the words: tags and buttons. A tap on a button is not a tap on the row. */
  trail?: readonly Child[];
  chevron?: boolean;
  /** Given, true or false, on each row of a choice of one. */
  checked?: boolean;
  danger?: boolean;
  disabled?: boolean;
  className?: string;
  onTap?: Tap;
}

/** The pastel square around a row's icon; lilac unless said. */
export const tile = (iconName: string, tint?: 'pink' | 'peach' | 'mint' | 'blue'): HTMLElement =>
  box('span', classes('chip', tint), [icon(iconName)]);

export const chevron = (): HTMLElement => icon('chevron-right', 'row-chevron');

/** Shows or hides the tick of a row that has one. */
export function drawTick(choice: Element, checked: boolean): void {
  const tick = choice.querySelector('.row-check');
  if (tick) setHidden(tick, !checked);
  choice.setAttribute('aria-pressed', String(checked));
}

function wordsOf({ title, sub, warn, oneLine, under }: RowOptions): HTMLElement {
  return box('span', 'set-text', [
    el('span', classes('set-title', oneLine && 'one-line'), title),
    sub && el('span', classes('set-sub', warn && 'warn', oneLine && 'one-line'), sub),
    under,
  ]);
}

export function row(options: RowOptions): HTMLElement {
  const { lead, meter, value, trail = [], checked, danger, className, onTap: tap } = options;
  const isChoice = checked !== undefined;
  const buttons = trail.filter((child) => child instanceof HTMLButtonElement);
  const made = box(
    tap && buttons.length === 0 ? 'button' : 'div',
    classes('set-row', isChoice && 'choice', danger && 'danger', meter && 'meter-row', className),
    [
      lead,
      wordsOf(options),
      value !== undefined && el('span', 'set-value', value),
      ...trail,
      options.chevron && chevron(),
      isChoice && icon('check-circle', 'row-check'),
      meter,
    ],
  );
  for (const inner of buttons) inner.addEventListener('click', (event) => event.stopPropagation());
  if (isChoice) drawTick(made, checked);
  if (options.disabled) setDisabled(made, true);
  if (tap) onTap(made, tap);
  if (tap && buttons.length > 0) actAsButton(made);
  return made;
}

/** A row that only says something: that the list is empty, or still being read. */
export const infoRow = (words: string): HTMLElement => el('div', 'pf-row info-row', words);

/** A small label over a text of any length. */
export const textRow = (label: string, text: string): HTMLElement =>
  box('div', 'pf-row', [box('div', 'pf-main', [el('div', 'pf-label', label), el('div', 'pf-value', text)])]);

/** One of several that can be picked together. */
export function pickRow(options: Omit<RowOptions, 'lead' | 'checked'> & { picked: boolean }): HTMLElement {
  const made = row({ ...options, lead: box('span', 'sel-dot', [icon('check')]) });
  made.classList.toggle('selected', options.picked);
  made.setAttribute('role', 'checkbox');
  made.setAttribute('aria-checked', String(options.picked));
  return made;
}
