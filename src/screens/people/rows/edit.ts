import { setHint } from '../../../chatkit/thread/composer/hints';
import { iconFile } from '../../../chatkit/thread/icon';
import { fitField } from '../../../chrome/growing-fields';
import { takeBox } from '../../../chrome/keyboard';
import { putCaret } from '../../../chrome/keyboard/boxes';
import type { Setting } from '../../../chrome/kit/switch';
import { route } from '../../../chrome/screens';
import { $, setHidden, setText } from '../../../core/basics/dom';
import { door } from '../../../core/door';
import { log } from '../../../core/log';
import { drawLinks } from './links';
import { profileReveal } from './motion';
import { profileSaved } from './values';

/** The game's view sometimes empties a box as it opens; it is looked at again after these delays. */
const EMPTY_BOX_CHECKS_MS = [60, 250, 800];

/** What an editable row holds, and how it is stored. */
export interface Edit extends Setting<string> {
  /** The text to open the box with, where it differs from the one shown. */
  edit?(): string;
  /** A title that the player can change. */
  title?: Setting<string>;
  locked?(): boolean;
  /** Each save makes something new, so it is only stored when the row closes. */
  adds?: boolean;
  /** Runs in the turn after the row has closed. */
  closed?(): void;
}

/** By a row's `data-edit`. Entries are looked up when used, so a row may be made before its entry. */
export const EDITS: Record<string, Edit | undefined> = {};

/** The texts that a row was opened with, or that were stored since, as they would be stored. */
interface Opened {
  /** Null for words that the host has refused: closing the row stores them, changed or not. */
  text: string | null;
  title: string;
  typed: boolean;
}

const opened = new WeakMap<Element, Opened>();

const cleanText = (typed: string): string => typed.replace(/\r\n?/g, '\n').trim();
const oneLine = (typed: string): string => typed.replace(/\s+/g, ' ').trim();
const cleanFor = (row: HTMLElement, typed: string): string =>
  row.dataset.single === '1' ? oneLine(typed) : cleanText(typed);
const keyOf = (row: HTMLElement): string => row.dataset.edit ?? '';
const part = (row: Element, name: string) => row.querySelector<HTMLElement>(`.${name}`);
export const boxOf = (row: Element) => part(row, 'pf-input') as HTMLTextAreaElement;
export const titleBoxOf = (row: Element) => part(row, 'pf-title-input') as HTMLInputElement | null;
export const cardOf = (row: Element) => row.closest<HTMLElement>('.pf-card');
export const isOpen = (row: Element): boolean => opened.has(row);
export const rowsIn = (scope: ParentNode) => [...scope.querySelectorAll<HTMLElement>('.pf-row[data-edit]')];
const rowWith = (key: string) => rowsIn(document).find((row) => keyOf(row) === key);
export const openRowsIn = (scope: ParentNode): HTMLElement[] => rowsIn(scope).filter(isOpen);

export function markTyped(row: Element): void {
  const open = opened.get(row);
  if (open) open.typed = true;
}

function drawPencil(pencil: HTMLElement | null, open: boolean, closedWords: string): void {
  if (!pencil || pencil.classList.contains('on') === open) return;
  pencil.title = open ? 'Save' : closedWords;
  pencil.classList.toggle('on', open);
  pencil.querySelector('img')?.setAttribute('src', iconFile(open ? 'check' : 'pencil-v2'));
}

export function syncCardBtn(card: HTMLElement | null): void {
  const pencil = card && part(card, 'pf-card-edit');
  if (!pencil) return;
  setHidden(pencil, rowsIn(card).length === 0);
  drawPencil(pencil, openRowsIn(card).length > 0, 'Edit this box');
}

function setLinked(id: string, linked: boolean): void {
  if (!route.profileId) return;
  profileSaved(door.memory.saveProfile(route.profileId, { unlinked: { [id]: !linked } }));
  drawRows($('scr-profile'));
}

export function drawRow(row: HTMLElement): void {
  const entry = EDITS[keyOf(row)];
  const [label, value] = [part(row, 'pf-label'), part(row, 'pf-value')];
  const text = entry?.get() ?? '';
  if (label && entry?.title) setText(label, entry.title.get() || 'Untitled');
  if (!value) return;
  const shown = text || (boxOf(row).dataset.ph ?? boxOf(row).placeholder);
  const changed = value.textContent !== shown;
  setText(value, shown);
  drawLinks(row, text, setLinked);
  if (changed) profileReveal(value, `edit:${keyOf(row)}`);
  value.classList.toggle('is-empty', !text);
}

/** Changes what the empty box says, and the row in place of a value once it is drawn again. */
export function setRowHint(key: string, words: string): void {
  const row = rowWith(key);
  if (row) setHint(boxOf(row), words);
}

/** Draws the closed rows; an open one is the player's. */
export function drawRows(scope: ParentNode): void {
  for (const row of rowsIn(scope)) if (!isOpen(row)) drawRow(row);
}

function showOpen(row: HTMLElement, open: boolean): void {
  const titled = titleBoxOf(row) && EDITS[keyOf(row)]?.title;
  const shownOpen = [boxOf(row), part(row, 'pf-remove'), titleBoxOf(row)];
  const shownClosed = [part(row, 'pf-value'), titled && part(row, 'pf-label')];
  row.classList.toggle('editing', open);
  for (const piece of shownOpen) if (piece) setHidden(piece, !open);
  for (const piece of shownClosed) if (piece) setHidden(piece, open);
  drawPencil(part(row, 'pf-pencil'), open, 'Edit');
  syncCardBtn(cardOf(row));
}

function refillIfEmptied(row: HTMLElement, ms: number): void {
  const [open, box] = [opened.get(row), boxOf(row)];
  if (!open || open.typed || !open.text || box.value) return;
  box.value = open.text;
  fitField(box);
  const data = { key: keyOf(row), length: open.text.length, ms };
  log.warn('settings', 'a box opened with text came up empty; the text was put back', data);
}

export function takeKeyboard(row: HTMLElement): void {
  if (!isOpen(row)) return;
  takeBox(boxOf(row), 'row');
  putCaret(boxOf(row), boxOf(row).value.length);
}

/** Opens a row and saves any other; `withCard` leaves the rows of its own card open. `typed` is what the box says at once. */
export function startEdit(tapped: HTMLElement, withCard = false, typed?: string): void {
  if (isOpen(tapped) || EDITS[keyOf(tapped)]?.locked?.()) return;
  for (const other of openRowsIn(document))
    if (!withCard || cardOf(other) !== cardOf(tapped)) endEdit(other, true);
  // Saving those may have drawn a list anew, and this row with it.
  const row = tapped.isConnected ? tapped : rowWith(keyOf(tapped));
  const entry = row && EDITS[keyOf(row)];
  if (!entry) return;
  const text = entry.edit?.() ?? entry.get();
  const title = entry.title?.get() ?? '';
  const titleBox = titleBoxOf(row);
  boxOf(row).value = typed ?? text;
  if (titleBox) titleBox.value = title;
  const refused = typed !== undefined;
  opened.set(row, { text: refused ? null : cleanFor(row, text), title: oneLine(title), typed: refused });
  showOpen(row, true);
  fitField(boxOf(row));
  // The tap that opened it has to end first, or it takes the focus away again.
  setTimeout(takeKeyboard, 0, row);
  for (const ms of EMPTY_BOX_CHECKS_MS) setTimeout(refillIfEmptied, ms, row, ms);
}

/** Words that the host did not take go back into their box, or count as unsaved where they still stand in it. */
export function giveBack(key: string, words: string): void {
  const row = rowWith(key);
  const open = row && opened.get(row);
  if (open) open.text = null;
  else if (row) startEdit(row, true, words);
}

/** What the player left as it was opened may have changed elsewhere meanwhile, and is not written over that. */
function save(row: HTMLElement, entry: Edit, open: Opened): void {
  const [text, titleBox] = [cleanFor(row, boxOf(row).value), titleBoxOf(row)];
  const title = titleBox ? oneLine(titleBox.value) : open.title;
  if (title !== open.title) {
    open.title = title;
    entry.title?.set(title);
  }
  if (!text && !open.typed && open.text) {
    const data = { key: keyOf(row), length: open.text.length };
    log.warn('settings', 'a box was saved empty without being typed in; its text was kept', data);
  } else if (text !== open.text) {
    open.text = text;
    entry.set(text);
  }
}

/** Stores what the open rows say so far, and leaves them open. */
export function storeOpenRows(): void {
  for (const row of openRowsIn(document)) {
    const [open, entry] = [opened.get(row), EDITS[keyOf(row)]];
    if (open && entry && !entry.adds) save(row, entry, open);
  }
}

/** Closes a row, and saves it when `keep` is true. */
export function endEdit(row: HTMLElement, keep: boolean): void {
  const [open, entry] = [opened.get(row), EDITS[keyOf(row)]];
  if (!open) return;
  opened.delete(row);
  // A box that is hidden while it holds the focus never gives the game its keyboard back.
  for (const box of [boxOf(row), titleBoxOf(row)]) if (box === document.activeElement) box?.blur();
  showOpen(row, false);
  if (keep && entry) save(row, entry, open);
  drawRow(row);
  if (entry?.closed) setTimeout(entry.closed, 0);
}

export function commitEdits(scope: ParentNode): void {
  for (const row of openRowsIn(scope)) endEdit(row, true);
}

/** Takes a row and its entry away without saving; other rows stay as they are. */
export function removeRow(row: HTMLElement): void {
  const card = cardOf(row);
  delete EDITS[keyOf(row)];
  endEdit(row, false);
  row.remove();
  syncCardBtn(card);
}
