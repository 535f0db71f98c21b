import type { MemoryItem, MemoryRecord } from '../brain/memory';

export function togglePin(memory: MemoryRecord, text: string): void {
  const item = memory.items.find(({ t }) => t === text);
  if (item) item.pinned = !item.pinned;
}

export function removeItem(memory: MemoryRecord, text: string): void {
  const at = memory.items.findIndex(({ t }) => t === text);
  if (at >= 0) memory.items.splice(at, 1);
}

export function removeItemByText(memory: MemoryRecord, text: string): void {
  memory.items = memory.items.filter(({ t }) => t !== text);
}

export function setSummary(memory: MemoryRecord, text: string): void {
  memory.summary = text;
  memory.updated = Date.now();
}

/** The item each box was drawn for, found by its drawn text: memories may have come and gone since. */
function itemsDrawnAs(items: MemoryItem[], texts: Boxes, was: Boxes): (MemoryItem | undefined)[] {
  const unclaimed = new Set(items);
  return texts.map((text, box) => {
    const item = text == null ? undefined : [...unclaimed].find(({ t }) => t === was[box]);
    if (item) unclaimed.delete(item);
    return item;
  });
}

export type Boxes = readonly (string | null | undefined)[];

/** Writes the memory page's boxes back. An emptied box removes its memory; one whose memory has gone changes nothing. */
export function setItemTexts(memory: MemoryRecord, texts: Boxes, was?: Boxes): void {
  // Every box finds its item before any is written, or a box changed to another's old text would be found by that one.
  const items = was ? itemsDrawnAs(memory.items, texts, was) : memory.items;
  texts.forEach((text, box) => {
    const [item, words] = [items[box], text?.trim()];
    if (item && words !== undefined) item.t = words;
  });
  removeItemByText(memory, '');
}
