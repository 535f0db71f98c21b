/** The key memories on one person's page. */
import { snippet } from '../../chatkit/thread/bubbles/tapbacks';
import { askConfirm } from '../../chrome/dialogs/confirm';
import { fitAll } from '../../chrome/growing-fields';
import { keptList } from '../../chrome/kept-rows';
import { isKey } from '../../chrome/keyboard/boxes';
import { rowButton } from '../../chrome/kit/buttons';
import { textArea } from '../../chrome/kit/fields';
import { box, classes, fill } from '../../chrome/kit/page';
import { infoRow } from '../../chrome/kit/rows';
import { samePlayed } from '../../core/async';
import { $, el } from '../../core/basics/dom';
import type { MemoryItem } from '../../core/brain/memory';
import { dayLabel } from '../../core/clock';
import { door } from '../../core/door';
import { clock } from '../../core/session';
import { feelingsLocked } from '../people/rows/feelings';
import { memWhen } from '../people/when';
import { collectMemItems, drawBox, page, pageOwner, savesItself } from './autosave';

const QUOTE_MAX = 80;

/** What was typed goes back first, since a memory is found by its text. */
function change(edit: (owner: string, about: string) => void): void {
  // Null once another Zoi is played or the page was left, and then nothing may be written.
  const owner = pageOwner();
  if (!owner) return;
  // Must come before the edit: pinning and removing look a memory up by its text, and that text
  // may so far exist in the box alone.
  collectMemItems(owner);
  edit(owner, page.about);
  door.memory.save();
  drawMemItems();
}

function askDelete(text: string): void {
  // Remembers who is played now, since the answer to the dialog can come after a swap. The delete
  // then does nothing.
  const samePhone = samePlayed();
  askConfirm({
    title: 'Delete this memory?',
    msg: `"${snippet(text, QUOTE_MAX)}"`,
    yes: 'Delete',
    onYes: () => samePhone() && change((owner, about) => door.memory.removeItem(owner, about, text)),
  });
}

function itemBox(text: string): HTMLTextAreaElement {
  const input = textArea();
  input.className = 'fit';
  input.dataset.clamp = '3';
  input.setAttribute('aria-label', 'Key memory');
  // Drawn before it is wired, so the box has a stored text to compare with when the first edit is
  // taken.
  drawBox(input, text);
  savesItself(input);
  input.addEventListener('keydown', (event) => {
    // Shift+Enter still makes a new line, and an Enter that confirms an input method's composition
    // is left alone.
    if (!isKey(event, 'Enter') || event.shiftKey || event.isComposing) return;
    event.preventDefault();
    // Leaving the box triggers the blur handler, which saves at once instead of after the typing
    // delay.
    input.blur();
  });
  return input;
}

/**
 * Everything a row shows is gathered into plain values here, so the list helper gets data to
 * compare and not the live memory record.
 */
const itemLine = (item: MemoryItem) => ({
  text: item.t,
  pinned: Boolean(item.pinned),
  when: memWhen(item, clock),
  locked: feelingsLocked(),
});

function itemRow({ text, pinned, when, locked }: ReturnType<typeof itemLine>): HTMLElement {
  const input = itemBox(text);
  // The text is read when the button is pressed, not when the row was built, because the box may
  // have been edited since.
  const pin = () => change((owner, about) => door.memory.togglePin(owner, about, input.value.trim()));
  return box('div', classes('set-row mem-item', pinned && 'pinned'), [
    box('div', 'mem-box', [input, when && el('div', 'mem-when', when)]),
    pinned ? rowButton('mem-pinned', 'Unpin', pin) : rowButton('mem-pin', 'Pin (never forgotten)', pin),
    !locked && rowButton('trash', 'Delete', () => askDelete(input.value.trim())),
  ]);
}

const drawRows = keptList(itemRow);

export function drawMemItems(): void {
  const items = door.memory.mem(page.memOwner ?? '', page.about)?.items ?? [];
  // The list helper draws rows for memories, while an empty list gets a plain notice in the same
  // container.
  if (items.length > 0) drawRows($('mp-items'), items.map(itemLine));
  else fill($('mp-items'), [infoRow('No key memories yet.')]);
  // A kept row may still show what was typed into it for somebody else.
  for (const [place, input] of $('mp-items').querySelectorAll('textarea').entries())
    drawBox(input, items[place]?.t ?? '');
  // Comes last, since the heights depend on the texts just put into the boxes.
  fitAll($('mp-items'));
}

export function addMemory(): void {
  const input = $<HTMLInputElement>('mp-new');
  const text = input.value.trim();
  if (!text) return;
  // Emptied before the change, so a second press finds no text and does not add the memory twice.
  input.value = '';
  change((owner, about) => door.memory.addItem(owner, about, text, { day: dayLabel() }));
}
