/** The key memories on one person's page. */
import { snippet } from '../../chatkit/thread/bubbles/tapbacks';
import { askConfirm } from '../../chrome/dialogs/confirm';
import { fitAll } from '../../chrome/growing-fields';
import { isKey } from '../../chrome/keyboard/boxes';
import { rowButton } from '../../chrome/kit/buttons';
import { onTyped, textArea } from '../../chrome/kit/fields';
import { box, classes, fill } from '../../chrome/kit/page';
import { infoRow } from '../../chrome/kit/rows';
import { $, el } from '../../core/basics/dom';
import type { MemoryItem } from '../../core/brain/memory';
import { dayLabel } from '../../core/clock';
import { door } from '../../core/door';
import { clock } from '../../core/session';
import { feelingsLocked } from '../people/rows/feelings';
import { memWhen } from '../people/when';
import { collectMemItems, drawBox, page, pageOwner, queueMemSave, saveMemEdits } from './autosave';

const QUOTE_MAX = 80;

/** What was typed goes back first, since a memory is found by its text. */
function change(edit: (owner: string, about: string) => void): void {
  const owner = pageOwner();
  if (!owner) return;
  collectMemItems(owner);
  edit(owner, page.about);
  door.memory.save();
  drawMemItems();
}

function askDelete(input: HTMLTextAreaElement): void {
  const text = input.value.trim();
  askConfirm({
    title: 'Delete this memory?',
    msg: `"${snippet(text, QUOTE_MAX)}"`,
    yes: 'Delete',
    // A page that was drawn anew meanwhile may be another save's.
    onYes: () =>
      $('mp-items').contains(input) && change((owner, about) => door.memory.removeItem(owner, about, text)),
  });
}

function itemBox(text: string): HTMLTextAreaElement {
  const input = textArea();
  input.className = 'fit';
  input.dataset.clamp = '3';
  input.setAttribute('aria-label', 'Key memory');
  drawBox(input, text);
  onTyped(input, queueMemSave);
  input.addEventListener('blur', saveMemEdits);
  input.addEventListener('keydown', (event) => {
    if (!isKey(event, 'Enter') || event.shiftKey || event.isComposing) return;
    event.preventDefault();
    input.blur();
  });
  return input;
}

function itemRow(item: MemoryItem): HTMLElement {
  const input = itemBox(item.t);
  const when = memWhen(item, clock);
  const pin = () => change((owner, about) => door.memory.togglePin(owner, about, input.value.trim()));
  return box('div', classes('set-row mem-item', item.pinned && 'pinned'), [
    box('div', 'mem-box', [input, when && el('div', 'mem-when', when)]),
    item.pinned ? rowButton('mem-pinned', 'Unpin', pin) : rowButton('mem-pin', 'Pin (never forgotten)', pin),
    !feelingsLocked() && rowButton('trash', 'Delete', () => askDelete(input)),
  ]);
}

export function drawMemItems(): void {
  const items = door.memory.mem(page.memOwner ?? '', page.about)?.items ?? [];
  fill($('mp-items'), items.length > 0 ? items.map(itemRow) : [infoRow('No key memories yet.')]);
  fitAll($('mp-items'));
}

export function addMemory(): void {
  const input = $<HTMLInputElement>('mp-new');
  const text = input.value.trim();
  if (!text) return;
  input.value = '';
  change((owner, about) => door.memory.addItem(owner, about, text, { day: dayLabel() }));
}
