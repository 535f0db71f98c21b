/** A picture from the game's file window, and the box in which it is moved and zoomed. */
import { dialog } from '../../../chrome/dialogs/dialog';
import { onTap, setDisabled } from '../../../chrome/kit/buttons';
import { spin } from '../../../chrome/kit/states';
import { $, setHidden } from '../../../core/basics/dom';
import type { Crop, PhotoEditor, PickFailure } from '../../../core/brain/mod/photos';
import { call } from '../../../core/command';
import { gameLoadSeq } from '../../../core/host-env';
import { services } from '../../../core/services';
import { sharedCfg } from '../../../core/settings';
import { photoNote, usePhoto } from '../../../screens/people/photo-menu';
import { photoFile, SAVE_CHANGED } from '../../../world/portraits/photo';
import { STILL_LOADING, storedPhoto } from '../album';
import { picks } from '../picker';
import { syncPortraits } from '../sync';
import { photoPlayKnown } from './wait';

const FRAME_PX = 200;
const TOO_LONG = 'That took too long. Try again.';

/**
 * Reasons with no words here leave the note blank; choosePhoto tells of a paused game with a toast
 * instead.
 */
const PHOTO_WHY: Record<PickFailure, string> = {
  no_plane: TOO_LONG,
  save_changed: SAVE_CHANGED,
  no_reach: "The game could not reach Nimbla's photo surface here. Try again, or choose on a lot.",
  off_lot: 'Choose a photo while your Zoi is on a lot (not in a car or on the street).',
  no_folder: STILL_LOADING,
  no_copy: TOO_LONG,
  no_window: 'The file window did not open. Try again.',
  none: '',
  paused: '',
};

/**
 * One attempt to set a photo. Later steps compare the object itself with photoOffer, not its
 * fields, so two attempts for the same person stay distinct. The load number goes along to
 * usePhoto.
 */
interface Offer {
  who: string;
  key: string;
  load: number;
}

const photoBox = dialog('photobox', 1.08, closePhotoBox);
const picture = () => $<HTMLImageElement>('pb-picture');

let photoOffer: Offer | null = null;
let photoEditor: PhotoEditor | undefined;

/**
 * Made at first use and then kept. While the service is missing the result stays undefined, so the
 * next call tries again.
 */
function photoEdit(): PhotoEditor | undefined {
  photoEditor ??= services.HalcyraPhotoFit?.editor?.({
    stage: $('pb-stage'),
    picture: picture(),
    track: $('pb-track'),
    fill: $('pb-fill'),
    knob: $('pb-knob'),
    minus: $('pb-minus'),
    plus: $('pb-plus'),
    frame: FRAME_PX,
  });
  return photoEditor;
}

/**
 * The controls stay disabled until the picture has loaded, because the editor needs its size
 * before a crop means anything.
 */
function drawReady(ready: boolean): void {
  setHidden(picture(), !ready);
  setHidden($('pb-loading'), ready);
  spin($('pb-loading'), !ready);
  for (const control of [$('pb-zoom'), $('pb-use'), $('pb-again')]) setDisabled(control, !ready);
}

/**
 * Setting photoOffer makes any earlier attempt stale, and shutting the editor ends work on the
 * earlier picture before the box shows again.
 */
function photoBoxOpen(offer: Offer, purpose: 'choose' | 'move'): void {
  const choosing = purpose === 'choose';
  photoOffer = offer;
  photoEdit()?.shut();
  $('pb-title').textContent = choosing ? 'Use This Photo?' : 'Move and Zoom';
  $('pb-use').textContent = choosing ? 'Use Photo' : 'Done';
  setHidden($('pb-again'), !choosing);
  drawReady(false);
  photoBox.open();
}

/**
 * Clearing photoOffer is what cancels a picture still loading or a pick still running: both check
 * it before they touch the box. It uses photoEditor directly, so closing never creates an editor.
 */
function closePhotoBox(instant = false): void {
  photoOffer = null;
  photoEditor?.shut();
  photoBox.close(instant);
}

/**
 * If the box is closed and opened for B while A's picture loads, A's handlers find another offer
 * in photoOffer and do nothing.
 */
function photoBoxShow(offer: Offer, address: string, crop?: Crop): void {
  // Loaded aside, to learn its size.
  const loaded = new Image();
  loaded.onerror = () => photoOffer === offer && closePhotoBox();
  loaded.onload = () => {
    if (photoOffer !== offer) return;
    picture().src = address;
    drawReady(true);
    // Without a crop, as for a newly chosen picture, the editor gets only the size.
    photoEdit()?.open(loaded.naturalWidth, loaded.naturalHeight, crop);
  };
  loaded.src = address;
}

/**
 * The box opens when the picker reports a landed file, before the pick as a whole has finished.
 * The picture is shown only once the pick succeeds, and a failure closes the box and leaves its
 * reason in the person's note.
 */
export async function choosePhoto(who: string, load: number): Promise<void> {
  const picker = picks();
  if (!picker || picker.busy()) return;
  if (!photoPlayKnown()) void syncPortraits();
  photoNote(who, 'Opening the file window...', 'busy');
  // The key is filled in by landed, on this same object, so the identity checks after the wait
  // still hold.
  const offer: Offer = { who, key: '', load };
  const picked = await picker.chooseLocal({
    waiting: () => photoNote(who, 'Waiting for your photo...', 'busy'),
    landed(key) {
      offer.key = key;
      photoNote(who, '');
      photoBoxOpen(offer, 'choose');
    },
  });
  // The player may have cancelled the box while the pick was finishing; then the result is
  // dropped.
  if (picked.ok) return photoOffer === offer ? photoBoxShow(offer, picked.src) : undefined;
  if (picked.why === 'paused') void call('toast.show', { message: 'Unpause the game to choose a photo' });
  if (photoOffer === offer) closePhotoBox();
  photoNote(who, PHOTO_WHY[picked.why] ?? '');
}

/** The picture file behind a person's photo, when it is one. */
export function movablePhoto(who: string): { key: string; crop: Crop; file: string } | null {
  // The player's own photo lives in the shared settings, everybody else's in the album.
  const photo = who === 'you' ? (sharedCfg().playerPhoto ?? '') : storedPhoto(who);
  const parsed = services.HalcyraPhotoFit?.parse?.(photo);
  const file = services.HalcyraPhotoFit?.read?.(photoFile(photo))?.file;
  return parsed && file ? { ...parsed, file } : null;
}

export function movePhoto(who: string): void {
  const photo = movablePhoto(who);
  if (!photo) return;
  const offer = { who, key: photo.key, load: gameLoadSeq() };
  photoBoxOpen(offer, 'move');
  photoBoxShow(offer, photo.file, photo.crop);
}

function useOffer(): void {
  const offer = photoOffer;
  // Crop and value are read before the box closes, since closing shuts the editor and clears
  // photoOffer.
  const crop = photoEditor?.crop();
  const photo = offer && crop && services.HalcyraPhotoFit?.value?.(offer.key, crop);
  closePhotoBox();
  if (offer && photo) usePhoto(offer.who, photo, offer.load);
}

function chooseAgain(): void {
  const offer = photoOffer;
  closePhotoBox();
  // Passes on the load number of the first attempt rather than a fresh one, so the new choice
  // stays tied to the save it began under.
  if (offer) void choosePhoto(offer.who, offer.load);
}

export function installPhotoBox(): void {
  onTap($('pb-use'), useOffer);
  onTap($('pb-again'), chooseAgain);
  onTap($('pb-cancel'), () => closePhotoBox());
}
