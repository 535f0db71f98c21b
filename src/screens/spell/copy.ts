/** A transparent copy of a box's text, laid exactly over it. It carries the wavy lines. */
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
export function placeCopy(copy: HTMLElement, box: Field): void {
  const look = getComputedStyle(box);
  const place = {
    left: box.offsetLeft,
    top: box.offsetTop,
    width: box.offsetWidth,
    height: box.offsetHeight,
  };
  const wanted = [
    ...TYPOGRAPHY.map((name) => [name, look.getPropertyValue(name)] as const),
    ...Object.entries(place).map(([name, pixels]) => [name, `${pixels}px`] as const),
  ];
  for (const [name, value] of wanted)
    if (copy.style.getPropertyValue(name) !== value) copy.style.setProperty(name, value);
  scrollCopy(copy, box);
}
