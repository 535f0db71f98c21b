import { el } from '../../../core/basics/dom';
import { clamp } from '../../../core/basics/numbers';

const TYPING_PERIOD = 1200;
const TYPING_STEP = 33;
const TYPING_IN_MS = 260;
const TYPING_OUT_MS = 220;
const FIRST_STEP_MS = 16;
/** A stalled timer must not make a bubble jump. */
const LONGEST_STEP_MS = 100;
const BUBBLE_HEIGHT = 34;
const DOTS = 3;
/** As shares of the period: how long a dot hops, and how long after its neighbour. */
const HOP = 0.34;
const HOP_LAG = 0.16;
const SLOT_ATTRIBUTE = 'data-ty';

interface Slot {
  /** From 0, gone, to 1, fully there. */
  level: number;
  on: boolean;
}

/** By slot id, not by element: a redraw may build the bubble anew while it grows or shrinks. */
const slots = new Map<string, Slot>();
/** One clock for every dot of the page, running only while there are any. */
const dotsClock = { timer: undefined as ReturnType<typeof setInterval> | undefined, steppedAt: 0 };

const all = (selector: string) => Array.from(document.querySelectorAll<HTMLElement>(selector));

function drawLevel({ style }: HTMLElement, level: number): void {
  const eased = level * level * (3 - 2 * level);
  style.opacity = String(eased);
  style.transform = `scale(${0.55 + 0.45 * eased})`;
  style.height = level < 1 ? `${BUBBLE_HEIGHT * eased}px` : '';
  style.overflow = level < 1 ? 'hidden' : '';
}

function drawDot({ style }: HTMLElement, index: number, now: number): void {
  const phase = ((now % TYPING_PERIOD) / TYPING_PERIOD - HOP_LAG * (index % DOTS) + 1) % 1;
  const lift = phase < HOP ? Math.sin((Math.PI * phase) / HOP) : 0;
  style.transform = `translateY(${-4 * lift}px)`;
  style.opacity = String(0.45 + 0.55 * lift);
}

function stepLevels(ms: number): void {
  const bubbles = all(`[${SLOT_ATTRIBUTE}]`);
  for (const [id, slot] of slots) {
    slot.level = clamp(slot.level + (slot.on ? ms / TYPING_IN_MS : -ms / TYPING_OUT_MS), 0, 1);
    const gone = !slot.on && slot.level === 0;
    if (gone) slots.delete(id);
    for (const bubble of bubbles.filter((node) => node.getAttribute(SLOT_ATTRIBUTE) === id)) {
      if (gone) bubble.remove();
      else drawLevel(bubble, slot.level);
    }
  }
}

function tick(): void {
  const dots = all('.tdot');
  if (dots.length === 0) {
    clearInterval(dotsClock.timer);
    Object.assign(dotsClock, { timer: undefined, steppedAt: 0 });
    return;
  }
  const now = Date.now();
  stepLevels(dotsClock.steppedAt ? Math.min(now - dotsClock.steppedAt, LONGEST_STEP_MS) : FIRST_STEP_MS);
  dotsClock.steppedAt = now;
  for (const [index, dot] of dots.entries()) drawDot(dot, index, now);
}

export function typingBubble(extraClass?: string): HTMLElement {
  const bubble = el('div', extraClass ? `typing ${extraClass}` : 'typing');
  bubble.title = 'typing…';
  for (let i = 0; i < DOTS; i++) drawDot(bubble.appendChild(el('div', 'tdot')), i, Date.now());
  dotsClock.timer ??= setInterval(tick, TYPING_STEP);
  return bubble;
}

/** A chat's typing bubble as far as it has grown, or null. With `fading` it shrinks out instead of vanishing. */
export function typingSlot(id: string, on: boolean, fading: boolean): HTMLElement | null {
  const level = slots.get(id)?.level ?? 0;
  if (!on && (!fading || level === 0)) {
    slots.delete(id);
    return null;
  }
  slots.set(id, { level, on });
  const bubble = typingBubble();
  bubble.setAttribute(SLOT_ATTRIBUTE, id);
  drawLevel(bubble, level);
  return bubble;
}
