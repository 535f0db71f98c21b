import { $ } from '../../../core/basics/dom';
import { host } from '../../../core/host-env';
import { type Rect, rounded } from '../rect';

type Styles = Record<string, string>;

const written = new WeakMap<HTMLElement, Styles>();
const told = { box: '' };

/** A layout follows every look, and a style rewritten in mid-animation disturbs the game's renderer. */
export function setStyles(element: HTMLElement, styles: Styles): void {
  const before = written.get(element) ?? {};
  for (const [name, value] of Object.entries(styles)) {
    if (before[name] !== value) element.style.setProperty(name, value);
  }
  written.set(element, { ...before, ...styles });
}

export function setBox(element: HTMLElement, rect: Rect): void {
  const [x, y, width, height] = rounded(rect);
  setStyles(element, { left: `${x}px`, top: `${y}px`, width: `${width}px`, height: `${height}px` });
}

/** A call that the host refuses is not worth a word: the next change tries again. */
function tellHost(call: () => void): void {
  try {
    call();
  } catch {}
}

/** Sets the part of the screen, in view pixels, in which the game draws the view and gives it clicks. */
export function place(box: Rect | null): void {
  const key = box?.join() ?? 'none';
  if (key === told.box) return;
  told.box = key;
  const root = $('app-root');
  setStyles(root, { display: box ? 'block' : 'none' });
  if (box) setBox(root, box);
  else tellHost(() => host.inzoi?.view?.hover?.(false));
  tellHost(() => host.inzoi?.view?.setContentRect?.(...(box ?? ([0, 0, 0, 0] as const))));
}
