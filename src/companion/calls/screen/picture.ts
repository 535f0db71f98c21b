import { el, setHidden } from '../../../core/basics/dom';
import { initials } from '../../../world/portraits/face';
import { loadImage } from '../../../world/portraits/sharp-copy';
import { portraitSources } from '../../../world/portraits/sources';

/** What each canvas and each frame was last given. */
const shown = new WeakMap<Element, string>();

function isNew(element: Element, content: string): boolean {
  const changed = shown.get(element) !== content;
  shown.set(element, content);
  return changed;
}

export const pictureOf = (id: string): string => portraitSources(id)[0] ?? '';

/** The photo in a round frame, or else the initials. */
export function fillMono(frame: HTMLElement, name: string, picture: string): void {
  if (!isNew(frame, picture || name)) return;
  frame.textContent = picture ? '' : initials(name) || '?';
  if (picture) frame.append(Object.assign(el('img'), { src: picture, alt: '' }));
}

function showPhoto(canvas: HTMLCanvasElement, on: boolean): void {
  setHidden(canvas, !on);
  canvas.parentElement?.classList.toggle('nophoto', !on);
}

/** Blurs the picture once, into a tiny canvas that the page stretches: a live blur would cost an old phone dearly. */
export async function paintBack(canvas: HTMLCanvasElement, picture: string): Promise<void> {
  if (!isNew(canvas, picture)) return;
  showPhoto(canvas, false);
  const image = picture ? await loadImage(picture) : null;
  const pen = image && shown.get(canvas) === picture ? canvas.getContext('2d') : null;
  if (!image || !pen) return;
  const scale = Math.max(canvas.width / image.width, canvas.height / image.height);
  const [width, height] = [image.width * scale, image.height * scale];
  pen.clearRect(0, 0, canvas.width, canvas.height);
  pen.filter = 'blur(4px) saturate(1.35)';
  pen.drawImage(image, (canvas.width - width) / 2, (canvas.height - height) / 2, width, height);
  showPhoto(canvas, true);
}
