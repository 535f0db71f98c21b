import { el } from '../../core/basics/dom';
import { clamp } from '../../core/basics/numbers';
import { box, classes } from './page';

/** Green, amber and pink. Without one a mark is lilac. */
export type Tone = 'good' | 'caution' | 'warm';

export const tag = (words: string, tone?: Tone): HTMLElement => el('span', classes('tag', tone), words);

const percent = (share: number): number => Math.round(clamp(share || 0, 0, 1) * 100);

/** Fills a meter from `from` to `share`, both between 0 and 1. From 0.5 it grows to either side. */
export function drawMeter(bar: Element, share: number, from = 0): void {
  const filled = bar.querySelector<HTMLElement>('.meter-fill');
  const [start, end] = [percent(from), percent(share)];
  filled?.style.setProperty('left', `${Math.min(start, end)}%`);
  filled?.style.setProperty('width', `${Math.abs(end - start)}%`);
  bar.setAttribute('role', 'meter');
  bar.setAttribute('aria-valuenow', String(end));
}

/** `name` is what a screen reader calls it. */
export function meter(name: string, share: number, tone?: Tone): HTMLElement {
  const bar = box('span', classes('meter', tone), [el('span', 'meter-fill')]);
  bar.setAttribute('aria-label', name);
  drawMeter(bar, share);
  return bar;
}
