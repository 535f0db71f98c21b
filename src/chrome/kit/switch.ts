import { el } from '../../core/basics/dom';
import { motionMs, tween } from '../tween';
import { onTap } from './buttons';
import { type RowOptions, row } from './rows';

const SLIDE_MS = motionMs(160);

/** Where a control reads its value, and where a tap puts the new one. */
export interface Setting<Value> {
  get(): Value;
  set(value: Value): void;
}

function slideKnob(toggle: HTMLElement, on: boolean): void {
  tween(
    SLIDE_MS,
    (k) => toggle.style.setProperty('--slid', String(on ? k : 1 - k)),
    () => toggle.style.removeProperty('--slid'),
  );
}

/** Sets the switch of a `toggle-row`. It slides, except the first time it is drawn. */
export function drawSwitch(toggleRow: Element, on: boolean): void {
  const toggle = toggleRow.querySelector<HTMLElement>('.toggle');
  const shown = toggleRow.getAttribute('aria-checked');
  if (!toggle || shown === String(on)) return;
  toggleRow.setAttribute('role', 'switch');
  toggleRow.setAttribute('aria-checked', String(on));
  toggle.classList.toggle('on', on);
  if (shown !== null) slideKnob(toggle, on);
}

/** Shows what the setting holds afterwards, so a change that was refused shows no change. */
function flip(toggleRow: HTMLElement, setting: Setting<boolean>): void {
  setting.set(!setting.get());
  drawSwitch(toggleRow, setting.get());
}

export function wireSwitch(toggleRow: HTMLElement, setting: Setting<boolean>): void {
  onTap(toggleRow, () => flip(toggleRow, setting));
}

export function switchRow(
  words: Pick<RowOptions, 'title' | 'sub' | 'lead' | 'disabled'>,
  setting: Setting<boolean>,
): HTMLElement {
  const made = row({
    ...words,
    className: 'toggle-row',
    trail: [el('span', 'toggle')],
    onTap: (tapped) => flip(tapped, setting),
  });
  drawSwitch(made, setting.get());
  return made;
}
