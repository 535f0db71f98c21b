/** The menu behind a person's picture. `who` is "you" or a Zoi's id. */
import { askConfirm } from '../../chrome/dialogs/confirm';
import { openPicker } from '../../chrome/dialogs/picker';
import type { PickerItem } from '../../chrome/dialogs/picker-rows';
import { setStatus } from '../../chrome/kit/states';
import { $ } from '../../core/basics/dom';
import { door } from '../../core/door';
import { gameLoadSeq, IN_GAME } from '../../core/host-env';
import { port } from '../../core/port';
import { services } from '../../core/services';
import { PHOTO_UNUSABLE, photoGood, SAVE_CHANGED } from '../../world/portraits/photo';
import { playerPhotoSrc } from '../../world/portraits/sources';
import { renderSettings } from '../settings/settings';
import { setYou } from './set-you';

declare module '../../core/services' {
  interface Services {
    /** The phone's picture chooser. `done` gets a JPEG in Base64, and is not called when the player cancels. */
    HalcyraPhotoPicker(done: (jpeg: string) => void): void;
  }
}

export const THIS_PHOTO = 'This photo';

export const gamePhotoMenu = port("the game's ways to a photo", 'game', {
  rows: (_who: string, _load: number): PickerItem[] => [],
});

export const photoNote = (who: string, words: string, tone: 'bad' | 'busy' = 'bad'): void =>
  setStatus($(who === 'you' ? 'you-status' : 'pf-status'), words, tone);

/** An empty photo removes it. `load` is the one it was chosen under. Gives the words of a failure. */
export function applyPhoto(who: string, photo: string, load: number): string {
  if (who !== 'you') return load === gameLoadSeq() ? door.pictures.setPhoto(who, photo) : SAVE_CHANGED;
  if (photo && !photoGood(photo)) return PHOTO_UNUSABLE;
  setYou('playerPhoto', photo);
  renderSettings();
  return '';
}

/** The same, with a failure shown on the card. */
export function usePhoto(who: string, photo: string, load: number): void {
  const failure = applyPhoto(who, photo, load);
  if (failure) photoNote(who, failure);
}

const hasPhoto = (who: string): boolean =>
  who === 'you' ? playerPhotoSrc() !== '' : door.pictures.hasPhoto(who);

const askRemove = (who: string, load: number): void =>
  askConfirm({
    title: who === 'you' ? 'Remove your photo?' : 'Remove this photo?',
    yes: 'Remove',
    onYes: () => usePhoto(who, '', load),
  });

export function openPhotoMenu(who = 'you'): void {
  // Choosing may outlast a load, after which the id is somebody else's.
  const load = gameLoadSeq();
  const items = gamePhotoMenu.rows(who, load);
  const phonePicker = services.HalcyraPhotoPicker;
  if (phonePicker)
    items.push({ title: 'Choose Photo', onPick: () => phonePicker((jpeg) => usePhoto(who, jpeg, load)) });
  if (hasPhoto(who))
    items.push({
      title: 'Remove Photo',
      section: IN_GAME ? THIS_PHOTO : undefined,
      onPick: () => askRemove(who, load),
    });
  openPicker({ title: 'Photo', items });
}
