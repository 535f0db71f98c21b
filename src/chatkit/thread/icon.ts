/*
 * Builds image elements for the icons, from a bare name or a full file path, with empty
 * alternative text.
 */
import { el } from '../../core/basics/dom';

export const iconFile = (name: string): string => `icons/${name}.svg`;

export function image(file: string, className?: string): HTMLImageElement {
  const img = el('img', className);
  img.alt = '';
  img.setAttribute('src', file);
  return img;
}

export const icon = (name: string, className?: string): HTMLImageElement => image(iconFile(name), className);
