import { motionMs, tween } from '../tween';
import { onTap } from './buttons';

const SLIDE_MS = motionMs(160);

/** Where a control reads its value, and where a tap puts the new one. */
export interface Setting<Value> {
  get(): Value;
  set(value: Value): void;
}

function slideKnob(toggle: HTMLElement, on: boolean): void {
  const slide = (k: number) => {
    const slid = on ? k : 1 - k;
    toggle.style.cssText = `--slid: ${slid}; --knob: ${3 + 20 * slid}px`;
  };
  tween(SLIDE_MS, slide, () => toggle.removeAttribute('style'));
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
export function wireSwitch(toggleRow: HTMLElement, setting: Setting<boolean>): void {
  onTap(toggleRow, () => {
    setting.set(!setting.get());
    drawSwitch(toggleRow, setting.get());
  });
}
