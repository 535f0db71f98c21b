import { el } from '../../core/basics/dom';
import { onTap } from './buttons';
import { box } from './page';
import type { Setting } from './switch';

const segmentsOf = (group: Element) => [...group.querySelectorAll<HTMLElement>('.segment')];

const valueIn = ({ dataset }: HTMLElement) => dataset.value ?? dataset.rate;

/** Marks the segment whose `data-value` (or `data-rate`) is `value`. */
export function drawSegments(group: Element, value: string): void {
  for (const segment of segmentsOf(group)) {
    const on = valueIn(segment) === value;
    segment.classList.toggle('on', on);
    segment.setAttribute('aria-pressed', String(on));
  }
}

/** A tap stores the segment's `data-value`, and marks what the setting then holds. */
export function wireSegments<Value extends string>(group: Element, setting: Setting<Value>): void {
  for (const segment of segmentsOf(group)) {
    onTap(segment, () => {
      setting.set(valueIn(segment) as Value);
      drawSegments(group, setting.get());
    });
  }
}

/** `name` is what a screen reader calls the group. */
export function segments<Value extends string>(
  name: string,
  choices: readonly (readonly [value: Value, words: string])[],
  setting: Setting<Value>,
): HTMLElement {
  const buttons = choices.map(([value, words]) => {
    const segment = el('button', 'segment', words);
    segment.dataset.value = value;
    return segment;
  });
  const group = box('div', 'segments', buttons);
  group.setAttribute('role', 'group');
  group.setAttribute('aria-label', name);
  wireSegments(group, setting);
  drawSegments(group, setting.get());
  return group;
}
