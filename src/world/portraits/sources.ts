import { door } from '../../core/door';
import { services } from '../../core/services';
import { sharedCfg } from '../../core/settings';
import { isZoi } from '../../core/text';

/** The addresses to try for a person's picture, best first. Whoever draws it falls back to a shape. */
export const portraitSources = (id: string): string[] => (isZoi(id) ? door.pictures.sources(id) : []);

export function showPic(image: HTMLImageElement, address: string): void {
  image.src = address;
}

const PHOTO_OK = /^[A-Za-z0-9+/]{200,32000}={0,2}$/;

/** The player's own photo, when the settings hold one as a small JPEG. A part of a picture shows as none. */
export function playerPhotoSrc(): string {
  const photo = sharedCfg().playerPhoto ?? '';
  const whole = PHOTO_OK.test(photo) && (services.HalcyraPhotoFit?.whole?.(photo) ?? true);
  return whole ? `data:image/jpeg;base64,${photo}` : '';
}
