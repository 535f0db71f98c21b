import { placeholders } from '../../../chatkit/thread/composer/hints';
import { icon } from '../../../chatkit/thread/icon';
import { fitField } from '../../../chrome/growing-fields';
import { takeBox } from '../../../chrome/keyboard';
import { isKey, replaceRange, selectionOf } from '../../../chrome/keyboard/boxes';
import { textButton } from '../../../chrome/kit/buttons';
import { textArea, textInput } from '../../../chrome/kit/fields';
import { box, type Child, fill } from '../../../chrome/kit/page';
import { editableRows } from '../../../chrome/nav/ports';
import { el } from '../../../core/basics/dom';
import {
  boxOf,
  cardOf,
  commitEdits,
  drawRow,
  EDITS,
  type Edit,
  endEdit,
  isOpen,
  markTyped,
  openRowsIn,
  removeRow,
  rowsIn,
  startEdit,
  syncCardBtn,
  takeKeyboard,
  titleBoxOf,
} from './edit';
import { keepKeyboard } from './links';

const TITLE_MAX = 40;

export interface RowLook {
  label?: string;
  /** Shows in the empty box, and greyed in place of an empty value. */
  hint: string;
  max: number;
  /** Enter saves even with Shift held. */
  single?: boolean;
  /** The label can be changed. */
  titled?: boolean;
  /** Under the value and the box. */
  extras?: readonly Child[];
  /** A button that shows while the row is open. */
  remove?: readonly [words: string, tap: () => void];
}

function pencil(className: string, hoverText: string): HTMLElement {
  const control = box('button', className, [icon('pencil-v2')]);
  control.title = hoverText;
  return control;
}

function withClasses<Piece extends HTMLElement>(piece: Piece, ...names: string[]): Piece {
  piece.classList.add(...names);
  return piece;
}

/** The markup of an editable row for the entry `key` of `EDITS`. */
export function editRow(
  key: string,
  { label, hint, max, single, titled, extras = [], remove }: RowLook,
): HTMLElement {
  const textBox = withClasses(textArea({ hint, max }), 'pf-input', 'hidden');
  textBox.setAttribute('aria-label', label || hint);
  const main = box('div', 'pf-main', [
    el('div', 'pf-label', label),
    titled && withClasses(textInput({ hint: 'Title', max: TITLE_MAX }), 'pf-title-input', 'hidden'),
    el('div', 'pf-value'),
    textBox,
    ...extras,
    remove && keepKeyboard(withClasses(textButton(...remove, 'danger'), 'pf-remove', 'hidden')),
  ]);
  const row = box('div', 'pf-row', [main, pencil('pf-pencil', 'Edit')]);
  row.dataset.edit = key;
  if (single) row.dataset.single = '1';
  placeholders(row);
  return row;
}

function toggleCard(card: HTMLElement): void {
  if (openRowsIn(card).length > 0) {
    commitEdits(card);
    return;
  }
  const rows = rowsIn(card).filter((row) => {
    const away = row.closest('.hidden, .pf-gone, .locked');
    return !away || away.contains(card);
  });
  for (const row of rows) startEdit(row, true);
  // Each row asks for the keyboard as it opens; the player starts at the top.
  if (rows[0]) setTimeout(takeKeyboard, 0, rows[0]);
}

function wireCard(card: HTMLElement | null): void {
  if (!card || card.querySelector('.pf-card-edit')) return;
  const control = keepKeyboard(pencil('pf-card-edit', 'Edit this box'));
  control.addEventListener('click', () => toggleCard(card));
  card.prepend(control);
}

function onEnterOrEscape(
  row: HTMLElement,
  textBox: HTMLElement,
  enter: (event: KeyboardEvent) => void,
): void {
  textBox.addEventListener('keydown', (event) => {
    const cancels = isKey(event, 'Escape');
    // Enter also ends the composing of a syllable, and then is not the row's.
    if (event.isComposing || (!cancels && !isKey(event, 'Enter'))) return;
    event.preventDefault();
    event.stopPropagation();
    if (cancels) endEdit(row, false);
    else enter(event);
  });
}

function saveOrBreakLine(row: HTMLElement, { shiftKey }: KeyboardEvent): void {
  if (!shiftKey || row.dataset.single === '1') {
    endEdit(row, true);
    return;
  }
  markTyped(row);
  replaceRange(boxOf(row), ...selectionOf(boxOf(row)), '\n');
  fitField(boxOf(row));
}

/** Gives a row, and its card, their controls, and draws it. */
function wireRow(row: HTMLElement): void {
  const [textBox, titleBox] = [boxOf(row), titleBoxOf(row)];
  const ownPencil = row.querySelector<HTMLElement>('.pf-pencil');
  wireCard(cardOf(row));
  if (ownPencil) {
    keepKeyboard(ownPencil).addEventListener('click', () =>
      isOpen(row) ? endEdit(row, true) : startEdit(row),
    );
  }
  row.querySelector('.pf-value')?.addEventListener('click', () => startEdit(row));
  onEnterOrEscape(row, textBox, (event) => saveOrBreakLine(row, event));
  if (titleBox) onEnterOrEscape(row, titleBox, () => takeBox(textBox, 'row'));
  for (const type of ['input', 'keydown', 'paste', 'cut']) row.addEventListener(type, () => markTyped(row));
  drawRow(row);
}

/** Puts a row for this entry at the end of `parent`, for `wireEditRows` to find. */
export function addRow(parent: HTMLElement, key: string, look: RowLook, entry: Edit): void {
  EDITS[key] = entry;
  parent.append(editRow(key, look));
}

/** Draws a list of rows anew. The old entries go before `make` adds the new ones. */
export function replaceRows(list: HTMLElement, make: () => readonly Child[]): void {
  rowsIn(list).forEach(removeRow);
  fill(list, make());
  rowsIn(list).forEach(wireRow);
  syncCardBtn(cardOf(list));
}

/** Wires the rows that are on the page at the start. */
export function wireEditRows(): void {
  editableRows.join({ commitEdits });
  rowsIn(document).forEach(wireRow);
}
