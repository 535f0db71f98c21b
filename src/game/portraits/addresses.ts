import { render } from '../../chrome/screens';
import { services } from '../../core/services';
import { lockPortrait } from '../../screens/lock';
import { reloadCard } from '../../screens/open-profile';
import { jpegAddress, photoFile } from '../../world/portraits/photo';
import { storedPhoto } from './album';

const PORTRAIT_DIR = 'pics/p2/portraits/';

// The view remembers an image that failed to load, so every copy of the portraits gets new addresses.
const stamps = { copied: 0, grownUp: {} as Record<string, number> };

/** When the game's portraits were last copied into the app's folder; 0 when never. */
export const portraitStamp = (): number => stamps.copied;

export function portraitsCopied(): void {
  stamps.copied = Date.now();
  render();
  reloadCard();
  lockPortrait();
  services.HalcyraChat?.refreshHead?.();
}

export function outdatePortrait(id: string): void {
  stamps.copied = Date.now();
  stamps.grownUp[id] = stamps.copied;
}

function gamePortrait(id: string): string[] {
  if (!stamps.copied) return [];
  const version = [stamps.copied, stamps.grownUp[id]].filter(Boolean).join('-');
  return [`${PORTRAIT_DIR}${id}.png?v=${version}`];
}

/** The game's portrait stands behind a photo that is a picture file, which may be missing. */
export function portraitAddresses(id: string): string[] {
  const photo = storedPhoto(id);
  const file = photoFile(photo);
  if (file) return [file, ...gamePortrait(id)];
  return photo ? [jpegAddress(photo)] : gamePortrait(id);
}
