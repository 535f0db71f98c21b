import { el } from '../core/dom';

/** An image of `icons/<name>.svg`. The theme swaps in its dark twin where there is one. */
export function icon(name: string, className?: string): HTMLImageElement {
  const image = el('img', className);
  image.setAttribute('src', `icons/${name}.svg`);
  image.alt = '';
  return image;
}
