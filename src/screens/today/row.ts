/*
 * Builds the card's rows as page elements. itemRow lays out one item and, for a plan that is
 * proposed or agreed, makes the row tappable: a tap swaps its text for a question, whose pills
 * either restore the text or fold the row away and cancel the plan.
 */
import { tween } from '../../chrome/tween';
import { el, setHidden } from '../../core/basics/dom';
import type { DayItem } from './items';
import { callOffPlan, isStillToCome } from './plans';

const FOLD_MS = 260;
/**
 * Longer than the fold by 10 ms, since callOffPlan marks the card as changed and a redraw would
 * cut the fold short.
 */
const CALL_OFF_AFTER_MS = 270;

function rowOf(kind: DayItem['k'] | 'none', chip: string, title: string, sub = '') {
  const row = el('div', `today-row is-${kind}`);
  const text = el('div', 'set-text');
  text.append(el('div', 'today-title one-line', title));
  if (sub) text.append(el('div', 'today-sub one-line', sub));
  row.append(el('div', 'chip', chip), text);
  return { row, text };
}

function pill(className: string, label: string, onTap: () => void): HTMLElement {
  const button = el('button', `today-pill ${className}`, label);
  button.addEventListener('click', (tap) => {
    // Keep takes the question out before its click would reach the row, whose own listener would
    // then ask again at once.
    tap.stopPropagation();
    onTap();
  });
  return button;
}

export function foldAway(row: HTMLElement): void {
  // Measured before the tween overwrites the height: a 60 px row stands at 30 px when k is 0.5.
  const height = row.offsetHeight;
  row.classList.add('is-leaving');
  tween(FOLD_MS, (k) => {
    row.style.opacity = String(1 - k);
    row.style.height = `${height * (1 - k)}px`;
  });
}

/** A tap asks "Call it off?" in the row itself, in the place of `details`. */
function offerCallOff(row: HTMLElement, details: HTMLElement[], planId: string): void {
  const question = el('div', 'today-ask');
  function ask(asking: boolean): void {
    for (const detail of details) setHidden(detail, asking);
    if (asking) row.append(question);
    else question.remove();
  }
  question.append(
    el('div', 'today-title one-line', 'Call it off?'),
    pill('is-danger', 'Call off', () => {
      foldAway(row);
      setTimeout(callOffPlan, CALL_OFF_AFTER_MS, planId);
    }),
    pill('is-quiet', 'Keep', () => ask(false)),
  );
  row.classList.add('can-call-off');
  // A question that has a parent is already showing, so a further tap on the row does nothing.
  row.addEventListener('click', () => question.parentNode || ask(true));
}

/** `day` is the short name of the day that the item is on. */
export function itemRow({ k, title, sub, when, plan }: DayItem, day: string): HTMLElement {
  const chip = { event: day.toUpperCase(), bday: 'BDAY', plan: 'PLAN' }[k];
  const { row, text } = rowOf(k, chip, title, sub);
  const time = row.appendChild(el('div', 'today-when', when));
  if (plan && isStillToCome(plan)) offerCallOff(row, [text, time], plan.id);
  return row;
}

export const emptyRow = (words: string): HTMLElement => rowOf('none', '–', words).row;
