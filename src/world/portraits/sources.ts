import { render } from '../../chrome/screens';
import { REMOTE } from '../../core/host-env';
import { services } from '../../core/services';
import { isZoi } from '../../core/text';
import { lockPortrait } from '../../screens/lock';

const PORTRAIT_DIR = 'pics/p2/portraits/';

// The view remembers an image that failed to load, so every copy of the portraits gets new addresses.
const stamps = { copied: 0, grownUp: {} as Record<string, number> };

/** When the game's portraits were last copied into the app's folder; 0 when never. */
export const portraitStamp = (): number => stamps.copied;

export function portraitsCopied(): void {
  stamps.copied = Date.now();
  render();
  lockPortrait();
  services.HalcyraChat?.refreshHead?.();
}

export function outdatePortrait(id: string): void {
  stamps.copied = Date.now();
  stamps.grownUp[id] = stamps.copied;
}

/** The addresses to try for a person's picture, best first. Whoever draws it falls back to a shape. */
export function portraitSources(id: string): string[] {
  if (!isZoi(id)) return [];
  if (REMOTE) return [services.HalcyraPortraits?.src(id) ?? ''].filter(Boolean);
  if (!stamps.copied) return [];
  const version = [stamps.copied, stamps.grownUp[id]].filter(Boolean).join('-');
  return [`${PORTRAIT_DIR}${id}.png?v=${version}`];
}

export function showPic(image: HTMLImageElement, address: string): void {
  image.src = address;
}

/** The player's own photo, when the settings hold one as a small JPEG. */
export function playerPhotoSrc(): string {
  const photo = services.HalcyraChat?.getCfg().playerPhoto;
  return photo && !photo.startsWith('file:') ? `data:image/jpeg;base64,${photo}` : '';
}
