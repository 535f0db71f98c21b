import { render } from '../../chrome/screens';
import type { SaveLoad } from '../../core/lifecycle';
import { saveId } from '../../core/save-id';
import { services } from '../../core/services';
import { lockPortrait } from '../../screens/lock';
import { reloadCard } from '../../screens/open-profile';
import { jpegAddress, photoFile } from '../../world/portraits/photo';
import { closeAlbum, photosRead, storedPhoto } from './album';
import { viewFolder } from './slots';

// The view remembers an image that failed to load, so every copy of the portraits gets new addresses.
const stamps = {
  copied: 0,
  /** The playthrough that they are of; empty while there are none. */
  playthrough: '',
  /** The save whose Ruza they show. */
  saveId: '',
  grownUp: {} as Record<string, number>,
};

/** When the game's portraits were last copied into the app's folder; 0 when never. */
export const portraitStamp = (): number => stamps.copied;

/** Draws them anew wherever somebody is shown. */
function redrawPortraits(): void {
  render();
  reloadCard();
  lockPortrait();
  services.HalcyraChat?.refreshHead?.();
}

export function portraitsCopied(playthrough: string): void {
  Object.assign(stamps, { copied: Date.now(), playthrough, saveId: saveId() });
  redrawPortraits();
}

/** The same ids are other people now: everybody is a shape until their own portraits are copied. */
export function forgetPortraits(): void {
  const shown = stamps.copied > 0 || photosRead();
  Object.assign(stamps, { copied: 0, playthrough: '', saveId: '' });
  closeAlbum();
  if (shown) redrawPortraits();
}

/** A load of the same save keeps its faces, or each would blink. */
export function forgetOtherSave({ state, real }: SaveLoad): void {
  if (real && (!state.hcSaveId || state.hcSaveId !== stamps.saveId)) forgetPortraits();
}

export function outdatePortrait(id: string): void {
  stamps.copied = Date.now();
  stamps.grownUp[id] = stamps.copied;
}

function gamePortrait(id: string): string[] {
  if (!stamps.playthrough) return [];
  const version = [stamps.copied, stamps.grownUp[id]].filter(Boolean).join('-');
  return [`${viewFolder(stamps.playthrough)}/portraits/${id}.png?v=${version}`];
}

/** The game's portrait stands behind a photo that is a picture file, which may be missing. */
export function portraitAddresses(id: string): string[] {
  const photo = storedPhoto(id);
  const file = photoFile(photo);
  if (file) return [file, ...gamePortrait(id)];
  return photo ? [jpegAddress(photo)] : gamePortrait(id);
}
