import { box, classes } from '../../../chrome/kit/page';
import { setStatus } from '../../../chrome/kit/states';
import { $, el } from '../../../core/basics/dom';
import { profileReveal } from './motion';
import { changedFor, profileScope } from './scope';

/** What stands for a value that the game has not given. */
export const DASH = '-';

export type LabelledValue = readonly [label: string, value?: string];

/** Writes a value, and moves it in when it has changed. */
export function profileValue(
  element: HTMLElement | null | undefined,
  text: string | undefined,
  key: string,
): void {
  if (!element) return;
  const shown = text || DASH;
  element.classList.toggle('none', shown === DASH);
  if (element.textContent === shown) return;
  element.textContent = shown;
  profileReveal(element, key);
}

/** A label with its value beside it, or `stacked` under it. */
export const kvRow = (label: string, value: string, stacked: boolean): HTMLElement =>
  box('div', classes('pf-kv', stacked && 'stack'), [
    el('div', 'pf-kv-k', label),
    el('div', classes('pf-kv-v', value === DASH && 'none'), value),
  ]);

/** One dim line in place of rows. */
export const dimLine = (words: string): HTMLElement => el('div', 'pf-dim', words);

/** Writes the value of the row at `index` of a box that `kvRows` has laid out. */
export function kvValue(rowsBox: HTMLElement, index: number, text: string | undefined): void {
  const value = rowsBox.children[index]?.querySelector<HTMLElement>('.pf-kv-v');
  profileValue(value, text, `${rowsBox.id || 'facts'}:${index}`);
}

/** Rows that are kept while the card and the labels are the same. While `loading`, kept rows keep their values too. */
export function kvRows(
  rowsBox: HTMLElement,
  rows: readonly LabelledValue[],
  stacked = false,
  loading = false,
): void {
  const labels = rows.map(([label]) => label);
  if (changedFor(rowsBox, profileScope(), labels)) {
    rowsBox.textContent = '';
    rowsBox.append(...labels.map((label) => kvRow(label, DASH, stacked)));
  } else if (loading) return;
  for (const [index, [, value]] of rows.entries()) kvValue(rowsBox, index, value);
}

/** The card's note line, which shows on every tab. */
export const profileNote = (words: string): void => setStatus($('pf-status'), words, 'good');

export const profileSaved = (): void => profileNote('Saved.');
