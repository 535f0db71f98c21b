/*
 * Shows a list of rows in a dialog card, narrowed by a search box if wanted, and reports the
 * tapped one. Opening stores the options, and each redraw builds the rows afresh from them and the
 * typed words. Closing drops the options at once while the card still fades, so taps on leftover
 * rows do nothing.
 */
import { syncPlaceholders } from '../../chatkit/thread/composer/hints';
import { $, el, setHidden, setNote } from '../../core/basics/dom';
import { rowButton } from '../kit/buttons';
import { onTyped } from '../kit/fields';
import { row } from '../kit/rows';
import { dialog } from './dialog';
import { type PickerItem, type PickerOptions, pickerPage } from './picker-rows';

const picker = dialog('picker', 1.06, hidePicker);
const searchBox = () => $<HTMLInputElement>('pk-search');

let open: PickerOptions | null = null;

export const pickerShowing = picker.showing;

function pick(item: PickerItem, tapped: HTMLElement): void {
  // The rows are still there while the card fades, and a double click must not choose twice.
  if (!open) return;
  // Closing first lets `onPick` open another list; the other way round, this would close that new
  // one.
  if (!item.stay) hidePicker();
  item.onPick?.(tapped);
}

function drawRow(item: PickerItem, className: string): HTMLElement {
  const { onPlay, onDelete } = item;
  return row({
    title: item.title,
    sub: item.sub,
    checked: Boolean(item.checked),
    className,
    trail: [
      onPlay && rowButton('call-play', 'Play', (button) => open && onPlay(button)),
      onDelete && rowButton('trash', 'Delete', () => open && onDelete()),
    ],
    onTap: (tapped) => pick(item, tapped),
  });
}

export function drawPicker(): void {
  if (!open) return;
  const { rows, note } = pickerPage(open, searchBox().value);
  const list = $('pk-list');
  list.textContent = '';
  for (const { item, header } of rows) {
    // With sections A and B, only A's header gets `first`, and not even that one if plain rows
    // stand above it.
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
  // Has to precede the draw, which filters by whatever the box holds.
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
  // The arrow keeps the click event out of `instant`, where it would count as true and skip the
  // fade.
  $('pk-done').addEventListener('click', () => hidePicker());
  picker.onTapOutside(hidePicker);
  onTyped(searchBox(), drawPicker);
}
