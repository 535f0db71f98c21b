import { syncPlaceholders } from '../../chatkit/thread/composer/hints';
import { icon } from '../../chatkit/thread/icon';
import { $, el, setHidden, setNote } from '../../core/dom';
import { dialog } from './dialog';
import { type PickerItem, type PickerOptions, pickerPage } from './picker-rows';

const picker = dialog('picker', 1.06);
const searchBox = () => $<HTMLInputElement>('pk-search');

let open: PickerOptions | null = null;

export const pickerShowing = picker.showing;

/** A button of a row, which never chooses the row. */
function rowButton(iconName: string, title: string, action: (button: HTMLElement) => void): HTMLElement {
  const button = el('button', 'pk-row-btn');
  button.title = title;
  button.append(icon(iconName));
  button.addEventListener('click', (event) => {
    event.stopPropagation();
    if (open) action(button);
  });
  return button;
}

function pick(item: PickerItem, row: HTMLElement): void {
  // The rows are still there while the card fades, and a double click must not choose twice.
  if (!open) return;
  if (!item.stay) hidePicker();
  item.onPick?.(row);
}

function drawRow(item: PickerItem, rowClass: string): HTMLElement {
  const row = el('div', rowClass);
  const text = el('div', 'row-text');
  text.append(el('div', 'row-title one-line', item.title));
  if (item.sub) text.append(el('div', 'row-sub', item.sub));
  row.append(text);
  if (item.onPlay) row.append(rowButton('call-play', 'Play', (button) => item.onPlay?.(button)));
  if (item.checked) row.append(icon('check-circle', 'row-check'));
  if (item.onDelete) row.append(rowButton('trash', 'Delete', () => item.onDelete?.()));
  row.addEventListener('click', () => pick(item, row));
  return row;
}

export function drawPicker(): void {
  if (!open) return;
  const { rows, note } = pickerPage(open, searchBox().value);
  const list = $('pk-list');
  list.textContent = '';
  for (const { item, header } of rows) {
    if (header) list.append(el('div', list.firstChild ? 'pk-section' : 'pk-section first', header));
    list.append(drawRow(item, open.rowClass ?? 'model-row'));
  }
  setNote('pk-note', note);
  list.scrollTop = 0;
}

/** Opens the list, in place of one that is open. */
export function openPicker(options: PickerOptions): void {
  open = options;
  $('pk-title').textContent = options.title ?? '';
  searchBox().value = '';
  setHidden($('pk-search-row'), !options.search);
  $('pk-card').classList.toggle('searchable', Boolean(options.search));
  syncPlaceholders();
  drawPicker();
  picker.open();
  // A hidden list cannot be scrolled, and would come back where the last one was left.
  $('pk-list').scrollTop = 0;
}

export function hidePicker(instant = false): void {
  const closing = open;
  open = null;
  closing?.onClose?.();
  picker.close(instant);
}

export function installPicker(): void {
  $('pk-done').addEventListener('click', () => hidePicker());
  picker.onTapOutside(hidePicker);
  searchBox().addEventListener('input', drawPicker);
  // The game's view may not report a Backspace as an input.
  searchBox().addEventListener('keyup', drawPicker);
}
