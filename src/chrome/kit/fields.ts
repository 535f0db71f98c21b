import { el } from '../../core/basics/dom';
import { box, type Child, classes } from './page';

type TextBox = HTMLInputElement | HTMLTextAreaElement;

interface BoxOptions {
  value?: string;
  /** Shows while the box is empty. */
  hint?: string;
  max?: number;
}

function prepared<Box extends TextBox>(textBox: Box, { value = '', hint, max }: BoxOptions): Box {
  textBox.value = value;
  textBox.setAttribute('autocomplete', 'off');
  if (hint) textBox.setAttribute('placeholder', hint);
  if (max) textBox.maxLength = max;
  return textBox;
}

export function textInput(options: BoxOptions & { secret?: boolean } = {}): HTMLInputElement {
  const input = el('input');
  input.type = options.secret ? 'password' : 'text';
  return prepared(input, options);
}

export const textArea = (options: BoxOptions = {}): HTMLTextAreaElement => prepared(el('textarea'), options);

/** A row with a label over its box. `after` is a text button at the box's end. */
export function fieldRow(label: string, textBox: TextBox, after?: Child): HTMLElement {
  textBox.setAttribute('aria-label', label);
  const well = box('span', classes('field', textBox.tagName === 'TEXTAREA' && 'area'), [textBox, after]);
  return box('label', 'set-row field-row', [el('span', 'pf-label', label), well]);
}

/** Hears every change of the words. The game's view may report a Backspace only as a key release. */
export function onTyped(textBox: TextBox, typed: (words: string) => void): void {
  let last = textBox.value;
  function report(): void {
    last = textBox.value;
    typed(last);
  }
  textBox.addEventListener('input', report);
  textBox.addEventListener('keyup', () => {
    if (textBox.value !== last) report();
  });
}
