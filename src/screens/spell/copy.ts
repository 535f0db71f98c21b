/**
 * A transparent copy of a box's text. It fills the box's holder, as the box does, and carries the wavy lines.
 * Nothing is measured: the game's view reports a focused box's width as near zero.
 */
import type { Field } from '../../chrome/keyboard/boxes';
import { el } from '../../core/basics/dom';
import type { Misspelled } from './check';

const TYPOGRAPHY = [
  ...[
    'font-family',
    'font-size',
    'font-weight',
    'font-style',
    'line-height',
    'letter-spacing',
    'word-spacing',
  ],
  ...['padding-top', 'padding-right', 'padding-bottom', 'padding-left', 'box-sizing'],
  ...[
    'text-indent',
    'text-transform',
    'unicode-bidi',
    'text-align',
    'white-space',
    'word-break',
    'overflow-wrap',
    'tab-size',
  ],
];

export function newCopy(): HTMLElement {
  const copy = el('p', 'sp-back');
  copy.setAttribute('aria-hidden', 'true');
  // Without it the game's view makes a box of each underlined word, and the lines wrap differently.
  copy.setAttribute('cohinline', '');
  return copy;
}

export function writeCopy(copy: HTMLElement, text: string, bad: readonly Misspelled[]): void {
  copy.textContent = '';
  let written = 0;
  for (const { start, end, word } of bad) {
    copy.append(text.slice(written, start), el('span', 'sp-bad', word));
    written = end;
  }
  // The line break gives an empty last line its height.
  copy.append(`${text.slice(written)}\n`);
}

export function scrollCopy(copy: HTMLElement, box: Field): void {
  copy.scrollTop = box.scrollTop;
  copy.scrollLeft = box.scrollLeft;
}

/** Writes only what differs: every change costs the game's view a layout. */
export function matchCopy(copy: HTMLElement, box: Field): void {
  const look = getComputedStyle(box);
  for (const name of TYPOGRAPHY) {
    const value = look.getPropertyValue(name);
    if (copy.style.getPropertyValue(name) !== value) copy.style.setProperty(name, value);
  }
  scrollCopy(copy, box);
}
