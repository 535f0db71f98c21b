/** Cutting a small square JPEG out of a picture. */
import type { Crop } from '../../core/brain/mod/photos';
import { JPEG_START } from '../../world/portraits/photo';
import { loadImage, surface } from '../../world/portraits/sharp-copy';
import { cropped, type Placed } from './geometry';

const KEPT = { portraitPx: 160, croppedPx: 320, quality: 0.85 };
/** The game takes no photo that is much longer, in Base64. */
const PHOTO_MAX = 24_000;
const PHOTO_SIDES = [128, 96, 64];
const PHOTO_QUALITIES = [0.85, 0.75, 0.65, 0.55, 0.45, 0.35];

const sizeOf = (picture: HTMLImageElement) => ({
  width: picture.naturalWidth,
  height: picture.naturalHeight,
});

/** On white, because a JPEG would make whatever is clear black. */
function square(picture: HTMLImageElement, placed: Placed, side: number): HTMLCanvasElement {
  const { width, height, view, scale, left, top } = placed;
  const factor = side / view;
  const context = surface(side, side);
  context.fillStyle = '#fff';
  context.fillRect(0, 0, side, side);
  context.imageSmoothingQuality = 'high';
  context.drawImage(picture, left * factor, top * factor, width * scale * factor, height * scale * factor);
  return context.canvas;
}

/** The game's picture at the size at which the phone keeps it. Empty when it cannot be loaded, and for a web address. */
export async function shrink(address: string, crop?: Crop): Promise<string> {
  const picture = address.startsWith('data:') ? await loadImage(address) : null;
  if (!picture) return '';
  const side = crop ? KEPT.croppedPx : KEPT.portraitPx;
  try {
    return square(picture, cropped(sizeOf(picture), side, crop), side).toDataURL('image/jpeg', KEPT.quality);
  } catch {
    return '';
  }
}

/** The largest and best JPEG that fits, in Base64; empty when none does. */
export function cutPhoto(
  picture: HTMLImageElement,
  view: number,
  scale: number,
  left: number,
  top: number,
): string {
  for (const side of PHOTO_SIDES) {
    const canvas = square(picture, { ...sizeOf(picture), view, scale, left, top }, side);
    for (const quality of PHOTO_QUALITIES) {
      const photo = canvas.toDataURL('image/jpeg', quality).slice(JPEG_START.length);
      if (photo.length <= PHOTO_MAX) return photo;
    }
  }
  return '';
}
