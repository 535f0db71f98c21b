/*
 * Runs the short motions on the profile card: a changed value fades in and rises, a bar grows, and
 * a moved card glides to its new place. profileReveal puts an entry in a shared map and paints its
 * first frame, then one interval repaints the entries until none are left. The entries belong to
 * one card scope and are cleared, inline styles included, once that scope changes or the card is
 * off screen.
 */
import { $ } from '../../../core/basics/dom';
import { easeOut } from '../../../core/basics/frames';
import { clamp } from '../../../core/basics/numbers';
import { cardShows, profileScope } from './scope';

const MOTION_MS = 300;
export const FRAME_MS = 16;
const RISE_PX = 4;
const LEAST_MOVE_PX = 0.5;

type Mode = 'value' | 'bar' | 'layout';

interface Entry {
  element: HTMLElement;
  mode: Mode;
  startedAt: number;
  offset: number;
  origin: string;
}

const profileMotion = {
  entries: new Map<string, Entry>(),
  /** The card scope that the entries belong to. */
  scope: '',
  timer: undefined as ReturnType<typeof setInterval> | undefined,
};

export const lowered = (px: number): string => `translateY(${px.toFixed(2)}px)`;
const fadedUp = (e: number): string => (0.25 + 0.75 * e).toFixed(3);

/**
 * Here e runs from 0 to 1. A value starts at opacity 0.250 and 4px low; a layout entry with offset
 * -40 starts 40px above its place.
 */
const LOOKS: Record<Mode, (e: number, entry: Entry) => Partial<CSSStyleDeclaration>> = {
  value: (e) => ({ opacity: fadedUp(e), transform: lowered(RISE_PX * (1 - e)) }),
  bar: (e, { origin }) => ({
    opacity: fadedUp(e),
    transform: `scaleX(${e.toFixed(3)})`,
    transformOrigin: origin,
  }),
  layout: (e, { offset }) => ({ transform: lowered(offset * (1 - e)) }),
};

/**
 * Progress comes from the clock and not from counted ticks, so a late tick skips ahead instead of
 * making the motion longer.
 */
const eased = ({ startedAt }: Entry): number => easeOut(clamp((Date.now() - startedAt) / MOTION_MS, 0, 1));

const onCard = (element: Element): boolean => $('scr-profile').contains(element);

function clear({ element }: Entry): void {
  Object.assign(element.style, { opacity: '', transform: '', transformOrigin: '', willChange: '' });
}

function paint(entry: Entry, key: string): void {
  const e = eased(entry);
  if (e < 1 && onCard(entry.element)) {
    Object.assign(entry.element.style, LOOKS[entry.mode](e, entry));
    return;
  }
  clear(entry);
  profileMotion.entries.delete(key);
}

function stopTimer(): void {
  clearInterval(profileMotion.timer);
  profileMotion.timer = undefined;
}

export function profileMotionReset(): void {
  profileMotion.entries.forEach(clear);
  profileMotion.entries.clear();
  profileMotion.scope = '';
  stopTimer();
}

export function profileMotionBegin(): void {
  if (profileMotion.scope !== profileScope()) profileMotionReset();
  profileMotion.scope = profileScope();
}

function tick(): void {
  if (!cardShows() || profileMotion.scope !== profileScope()) profileMotionReset();
  profileMotion.entries.forEach(paint);
  if (profileMotion.entries.size === 0) stopTimer();
}

/** Marks what has changed on the card. A motion that runs under the same key goes on, unless it is a glide. */
export function profileReveal(element: HTMLElement, key: string, mode: Mode = 'value', offset = 0): void {
  if (!cardShows() || !onCard(element)) return;
  profileMotionBegin();
  const running = profileMotion.entries.get(key);
  // A caller can set the origin on the element beforehand. It has to do so for each new motion,
  // because clear empties it at the end.
  const origin = element.style.transformOrigin || running?.origin || 'left center';
  if (running && running.element !== element) clear(running);
  // A value or bar keeps its start time, so a redraw after 100 ms leaves 200 ms to run, even on a
  // new element. A glide starts anew, as its offset was just measured.
  const entry =
    running && mode !== 'layout'
      ? { ...running, element, origin }
      : { element, mode, offset, origin, startedAt: Date.now() };
  profileMotion.entries.set(key, entry);
  element.style.willChange = mode === 'layout' ? 'transform' : 'transform, opacity';
  paint(entry, key);
  profileMotion.timer ??= setInterval(tick, FRAME_MS);
}

const glideKey = (card: Element): string => `layout:${card.id}`;

/**
 * offsetTop ignores transforms, so what is left of a running glide is added: a card at 200 with
 * offset -40, half eased, is seen at 180.
 */
function seenTop(card: HTMLElement): number {
  const glide = profileMotion.entries.get(glideKey(card));
  return card.offsetTop + (glide ? glide.offset * (1 - eased(glide)) : 0);
}

/** Runs a change, and glides each card that it moved from where it was seen to its new place. */
export function profileUpdate(change: () => void): void {
  const cards = cardShows() ? [...$('scr-profile').querySelectorAll<HTMLElement>('.pf-card')] : [];
  // A card that is hidden has no place to glide from or to.
  const laidOut = (card: HTMLElement) => card.offsetHeight > 0;
  const before = cards.filter(laidOut).map((card) => ({ card, top: seenTop(card) }));
  change();
  const moves = before
    .filter(({ card }) => laidOut(card))
    .map(({ card, top }) => ({ card, by: top - card.offsetTop }));
  // A card that went from 100 to 140 gets -40 and so starts where it was seen.
  for (const { card, by } of moves) {
    if (Math.abs(by) > LEAST_MOVE_PX) profileReveal(card, glideKey(card), 'layout', by);
  }
}
