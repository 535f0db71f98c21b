import { el } from '../../core/basics/dom';
import { idHash } from '../../core/basics/text';
import { services } from '../../core/services';
import { hdGet, hdWanted, loadImage } from './sharp-copy';
import { showFitted } from './sources';

const AV_SHAPES = ['heart', 'star', 'circle', 'triangle', 'square', 'diamond', 'flower', 'moon'];

/** The address whose sharp copy an element waits for. A copy that comes for any other is dropped. */
const awaited = new WeakMap<HTMLImageElement, string>();

/** What stands in for a picture: always the same shape for the same Zoi. */
export function shapeIcon(id: string | number | null | undefined): string {
  const text = String(id ?? '');
  if (text === '' || text === 'player') return 'icons/avatar.svg';
  return `icons/av-${AV_SHAPES[idHash(text) % AV_SHAPES.length]}.svg`;
}

async function swapForSharpCopy(img: HTMLImageElement, url: string, big: boolean): Promise<void> {
  awaited.set(img, url);
  const copy = await hdGet(url, big ? 'lg' : 'sm');
  // Loaded aside first, so that the face never blinks.
  const ready = copy !== null && awaited.get(img) === url && (await loadImage(copy));
  if (awaited.get(img) !== url) return;
  if (ready) img.src = copy;
  else if (big) img.src = url;
}

function showSource(img: HTMLImageElement, url: string): void {
  if (showFitted(img, url)) return;
  const big = img.classList.contains('pf-photo');
  if (hdWanted(url)) void swapForSharpCopy(img, url, big);
  // The big circle waits for its copy, or it would fade in twice.
  if (!big || !hdWanted(url)) img.src = url;
}

/** Puts the first of `sources` that loads on the element, else the Zoi's shape. */
export function setPortrait(
  img: HTMLImageElement,
  id: string | number | null,
  sources: readonly string[],
): void {
  const [best, ...others] = sources;
  awaited.delete(img);
  if (best === undefined) {
    img.onerror = null;
    services.HalcyraPhotoFit?.clear?.(img);
    img.src = shapeIcon(id);
    return;
  }
  img.onerror = () => setPortrait(img, id, others);
  showSource(img, best);
}

/** `when` may put off the loading of the picture, for a row that is far out of sight. */
export function avatar(
  id: string | number | null,
  sources: readonly string[],
  className = '',
  when = (load: () => void): void => load(),
): HTMLElement {
  const box = el('div', `avatar ${className}`.trim());
  const picture = box.appendChild(el('img'));
  picture.alt = '';
  when(() => setPortrait(picture, id, sources));
  box.appendChild(el('div', 'av-ring'));
  return box;
}
