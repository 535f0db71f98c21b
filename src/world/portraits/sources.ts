import { door } from '../../core/door';
import { sharedCfg } from '../../core/settings';
import { isZoi } from '../../core/text';

/** The addresses to try for a person's picture, best first. Whoever draws it falls back to a shape. */
export const portraitSources = (id: string): string[] => (isZoi(id) ? door.pictures.sources(id) : []);

export function showPic(image: HTMLImageElement, address: string): void {
  image.src = address;
}

/** The player's own photo, when the settings hold one as a small JPEG. */
export function playerPhotoSrc(): string {
  const photo = sharedCfg().playerPhoto;
  return photo && !photo.startsWith('file:') ? `data:image/jpeg;base64,${photo}` : '';
}
