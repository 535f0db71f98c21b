import { box, classes } from '../../../chrome/kit/page';
import { setStatus } from '../../../chrome/kit/states';
import { fresh } from '../../../core/async';
import { $, el } from '../../../core/basics/dom';
import { refusedAtOnce } from '../../../core/host-done';
import { profileReveal } from './motion';
import { cardShows, changedFor, profileScope } from './scope';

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

interface Line {
  /** By element id, where it is not the card's note line. */
  line?: string;
  /** Takes back what shows already, when an answer that came later was a no. */
  refused?(): void;
}

/** Says so if the host has done it. `result` is its answer: false or a refusal says nothing, and a promise is awaited. */
export function profileSaved(result?: unknown, { line = 'pf-status', refused }: Line = {}): void {
  const isRefused = (answer: unknown) => answer === false || refusedAtOnce(answer);
  const say = () => setStatus($(line), 'Saved.', 'good');
  if (!(result instanceof Promise)) {
    if (!isRefused(result)) say();
    return;
  }
  const sameCard = fresh(() => [cardShows(), profileScope()]);
  const answered = result.catch(() => false);
  void answered.then((answer) => sameCard() && (isRefused(answer) ? refused?.() : say()));
}
