import { el } from '../core/basics/dom';
import { around, holdsFocus, sizeTwice } from './keyboard/boxes';
import { takeBox } from './keyboard/take';

const FIT_LINE = 20;
const PADDING = 4;
const SMALLEST = FIT_LINE + PADDING;
const ZERO_WIDTH_SPACE = '\u200b';

type Box = HTMLTextAreaElement;

interface Fit {
  /** The game's view misreports a live box's content height, so a hidden copy of the text is measured. */
  mirror?: HTMLElement;
  more?: HTMLElement;
  /** The whole text shows although the box is clamped. */
  open?: boolean;
}

const fits = new WeakMap<Box, Fit>();

function fitOf(box: Box): Fit {
  const fit = fits.get(box) ?? {};
  fits.set(box, fit);
  return fit;
}

function setOpen(box: Box, open: boolean): void {
  fitOf(box).open = open;
  fitNow(box);
}

function moreBlock(box: Box): HTMLElement {
  const more = el('div', 'fit-more');
  more.append(el('span', 'fit-more-text', 'more'));
  more.addEventListener('mousedown', (event) => {
    event.preventDefault();
    event.stopPropagation();
  });
  more.addEventListener('click', () => {
    setOpen(box, true);
    takeBox(box, 'more');
  });
  return more;
}

function addMirror(box: Box, parent: HTMLElement, clamped: boolean): HTMLElement {
  const mirror = el('div', 'fit-mirror');
  // Moving a box into the wrapper would take the focus from it.
  if (!clamped || holdsFocus(box)) return parent.appendChild(mirror);
  const more = moreBlock(box);
  fitOf(box).more = more;
  parent.insertBefore(el('div', 'fit-wrap'), box).append(box, mirror, more);
  return mirror;
}

/** Makes a box as tall as its text, or folds it to the lines of its `data-clamp`. */
function fitNow(box: Box): void {
  if (!box.parentElement) return;
  const lines = Number(box.dataset.clamp) || 0;
  const fit = fitOf(box);
  fit.mirror ??= addMirror(box, box.parentElement, lines > 0);
  // The last character makes an empty last line count.
  fit.mirror.textContent = `${box.value || box.dataset.ph || ''}${ZERO_WIDTH_SPACE}`;
  const measured = fit.mirror.offsetHeight;
  if (!(measured > 0)) return;
  const full = Math.max(SMALLEST, measured);
  const cap = lines * FIT_LINE + PADDING;
  const folded = lines > 0 && full > cap + PADDING && !fit.open && !holdsFocus(box);
  box.style.height = `${folded ? cap : full}px`;
  if (fit.more) fit.more.style.display = folded ? 'flex' : 'none';
}

export function fitField(box: Box | null): void {
  if (box && document.body.contains(box)) sizeTwice(box, fitNow);
}

export function fitAll(scope: Element | null): void {
  scope?.querySelectorAll<Box>('textarea.fit, .pf-row.editing .pf-input').forEach(fitField);
}

function listen(type: string, selector: string, heard: (box: Box) => void): void {
  const hear = ({ target }: Event) => {
    const box = around(target, selector);
    if (box) heard(box as Box);
  };
  document.addEventListener(type, hear, true);
}

export function installGrowingFields(): void {
  listen('focus', 'textarea[data-clamp]', (box) => setOpen(box, true));
  listen('blur', 'textarea[data-clamp]', (box) => {
    fitOf(box).open = false;
    box.scrollTop = 0;
    fitField(box);
  });
  // The game's view may report a Backspace only as a key release.
  for (const type of ['input', 'keyup']) listen(type, 'textarea.fit, textarea.pf-input', fitField);
}
