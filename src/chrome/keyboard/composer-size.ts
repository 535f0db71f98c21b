import { el, setHidden } from '../../core/basics/dom';
import { clamp } from '../../core/basics/numbers';
import { putCaret, replaceRange, selectionOf, sizeTwice } from './boxes';

const COMPOSER_MIN_H = 20;
/** Five lines and the box's inner space. */
const COMPOSER_MAX_H = 112;
/** Makes an empty last line count. */
const ZERO_WIDTH_SPACE = '\u200B';

interface Sizer {
  /** The game's view reports a focused box's size late and wrong, so a hidden copy is measured instead. */
  mirror: HTMLElement;
  track: HTMLElement;
  thumb: HTMLElement;
  fullHeight: number;
}

const sizers = new WeakMap<HTMLTextAreaElement, Sizer>();

function updateThumb(box: HTMLTextAreaElement, { track, thumb, fullHeight }: Sizer): void {
  const overflow = fullHeight - COMPOSER_MAX_H;
  setHidden(track, overflow <= 0);
  if (overflow <= 0) return;
  const seen = COMPOSER_MAX_H / fullHeight;
  const scrolled = clamp(box.scrollTop, 0, overflow) / overflow;
  thumb.style.height = `${(seen * 100).toFixed(2)}%`;
  thumb.style.top = `${((1 - seen) * scrolled * 100).toFixed(2)}%`;
}

function addSizer(box: HTMLTextAreaElement): Sizer {
  const sizer: Sizer = {
    mirror: el('div', 'grow-mirror'),
    track: el('div', 'grow-track'),
    thumb: el('div', 'grow-thumb'),
    fullHeight: 0,
  };
  const pill = (box.closest('.ph-host') ?? box).parentElement;
  sizer.track.append(sizer.thumb);
  pill?.append(sizer.mirror, sizer.track);
  box.addEventListener('scroll', () => updateThumb(box, sizer));
  // The copy changes its width when a phone is turned.
  if (typeof ResizeObserver === 'function') new ResizeObserver(() => autoGrow(box)).observe(sizer.mirror);
  sizers.set(box, sizer);
  return sizer;
}

function stripCR(box: HTMLTextAreaElement): void {
  if (!box.value.includes('\r')) return;
  const clean = (text: string) => text.replace(/\r/g, '');
  const caret = clean(box.value.slice(0, selectionOf(box)[0])).length;
  box.value = clean(box.value);
  putCaret(box, caret);
}

function grow(box: HTMLTextAreaElement): void {
  const sizer = sizers.get(box) ?? addSizer(box);
  sizer.mirror.textContent = box.value + ZERO_WIDTH_SPACE;
  sizer.fullHeight = sizer.mirror.scrollHeight;
  const scrolls = sizer.fullHeight > COMPOSER_MAX_H;
  box.style.height = `${clamp(sizer.fullHeight, COMPOSER_MIN_H, COMPOSER_MAX_H)}px`;
  box.style.overflowY = scrolls ? 'auto' : 'hidden';
  if (scrolls && selectionOf(box)[1] === box.value.length) box.scrollTop = sizer.fullHeight;
  updateThumb(box, sizer);
}

/** Sizes the composer to its text; past five lines it scrolls. */
export function autoGrow(box: HTMLTextAreaElement): void {
  stripCR(box);
  sizeTwice(box, grow);
}

/** A plain line feed, where the game's view would type a carriage return with it. */
export function insertNewline(box: HTMLTextAreaElement): void {
  replaceRange(box, ...selectionOf(box), '\n');
  autoGrow(box);
}
