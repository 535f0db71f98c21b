import { isHidden, setHidden } from '../../core/basics/dom';
import { session } from '../../core/session';
import { portraitSources, showPic } from './sources';

/** "Mina Park" gives "MP". */
export const initials = (name: string): string =>
  name
    .trim()
    .split(/\s+/, 2)
    .map(([letter = '']) => letter.toUpperCase())
    .join('');

/** A name's first letter, or the app's own while there is no name. */
export const monogram = ([letter = 'N']: string): string => letter.toUpperCase();

export const ownerPortrait = (): string => (session.ownerId && portraitSources(session.ownerId)[0]) || '';

/** The monogram under the image shows until the picture has loaded, and for good when it does not. */
export function showPortrait(image: HTMLImageElement, address: string): void {
  // Putting the same picture again would make it blink.
  if (!isHidden(image) && image.getAttribute('src') === address) return;
  setHidden(image, true);
  // Without an address, a picture still on its way for the previous Zoi must not come up.
  image.onload = () => setHidden(image, !address);
  image.onerror = () => setHidden(image, true);
  if (address) showPic(image, address);
}
