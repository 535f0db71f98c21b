import { isZoi } from '../../core/basics/text';
import { door } from '../../core/door';
import { IN_GAME } from '../../core/host-env';
import { services } from '../../core/services';
import { sharedCfg } from '../../core/settings';
import { jpegAddress, photoFile } from './photo';

/** The addresses to try for a person's picture, best first. Whoever draws it falls back to a shape. */
export const portraitSources = (id: string): string[] => (isZoi(id) ? door.pictures.sources(id) : []);

/** Draws a photo that is a picture file with its crop. For any other address it takes the crop off, and gives false. */
export function showFitted(image: HTMLImageElement, address: string): boolean {
  const photoFit = services.HalcyraPhotoFit;
  const fitted = Boolean(photoFit?.read?.(address));
  if (fitted) photoFit?.show?.(image, address);
  else photoFit?.clear?.(image);
  return fitted;
}

export function showPic(image: HTMLImageElement, address: string): void {
  if (!showFitted(image, address)) image.src = address;
}

/** The player's own photo. The phone does not have the game's picture files. */
export function playerPhotoSrc(): string {
  const photo = sharedCfg().playerPhoto ?? '';
  return (IN_GAME && photoFile(photo)) || jpegAddress(photo);
}
