/** A chosen photo is stored as a small JPEG in Base64, or as a value of the photo-fit module that names a picture file. */
import { services } from '../../core/services';

const PHOTO_OK = /^[A-Za-z0-9+/]{200,32000}={0,2}$/;
const PRINT = { step: 37, factor: 31, modulus: 1_000_003 };

export const JPEG_START = 'data:image/jpeg;base64,';
export const PHOTO_UNUSABLE = 'That photo could not be used.';
export const SAVE_CHANGED = 'The save changed. Try again.';

const isJpeg = (photo: string): boolean =>
  PHOTO_OK.test(photo) && (services.HalcyraPhotoFit?.whole?.(photo) ?? true);

/** The address of a photo that is a picture file; empty for any other. */
export const photoFile = (photo: string): string => services.HalcyraPhotoFit?.address?.(photo) ?? '';

/** Empty for anything but a whole JPEG. */
export const jpegAddress = (photo: string): string => (isJpeg(photo) ? JPEG_START + photo : '');

/** Nothing else is ever stored or shown. */
export const photoGood = (photo: string): boolean => isJpeg(photo) || photoFile(photo) !== '';

export function cleanPhoto(photo: unknown): string {
  if (typeof photo !== 'string') return '';
  return (photo.startsWith(JPEG_START) ? photo.slice(JPEG_START.length) : photo).replace(/\s/g, '');
}

/** A photo's fingerprint, by which the game and the phone know that they have the same one. */
export function photoPrint(photo: string): string {
  let sum = 0;
  for (let at = 0; at < photo.length; at += PRINT.step)
    sum = (sum * PRINT.factor + photo.charCodeAt(at)) % PRINT.modulus;
  return `${photo.length}-${sum}`;
}
