/*
 * Ties the picture cache, the sending of photos and the picker to the app. Screens draw from the
 * cache through the `pictures` door, and a photo chosen there goes out by `choose`. The game's
 * side comes in by events: each snapshot may mark pictures as out of date, a greeting sends
 * waiting photos again, and the end of the link empties the cache but not the waiting list.
 */
import { route } from '../../chrome/screens';
import { door } from '../../core/door';
import { fullStorage } from '../../core/host-env';
import { publish } from '../../core/services';
import { lockPortrait } from '../../screens/lock';
import { photoNote } from '../../screens/people/photo-menu';
import { linkEnded } from '../link/ended';
import { greeted, snapshotTaken } from '../replica/steps';
import { custom, dropPictures, forget, loadPictures, makeRoom, put, src, stamp, sync } from './cache';
import { cutPhoto } from './cut';
import { installPicker, pickPhoto } from './picker';
import { choose, resend } from './send';

const portraits = { src, put, choose, custom, stamp, sync, resend, forget };

declare module '../../core/services' {
  interface Services {
    HalcyraPortraits: typeof portraits;
    HalcyraPhotoCut: typeof cutPhoto;
  }
}

/**
 * An error comes later, through the callback, and is noted only if that Zoi's profile is still
 * open.
 */
function setPhoto(id: string, photo: string): string {
  choose(id, photo, (error) => route.profileId === id && photoNote(id, error || 'That could not be saved.'));
  return '';
}

export function installPictures(): void {
  fullStorage.join({ makeRoom });
  loadPictures();
  installPicker();
  door.provide('pictures', { sources: (id) => [src(id)].filter(Boolean), hasPhoto: custom, setPhoto });
  snapshotTaken.on('check the portraits', ({ snapshot: { portraitsAt, photos }, otherSave }) => {
    // This goes before `stamp` and `sync`, or the new save's fingerprints would be stored and then
    // wiped.
    if (otherSave) {
      dropPictures();
      lockPortrait();
    }
    if (portraitsAt) stamp(portraitsAt);
    sync(photos);
  });
  greeted.on('resend the photos', resend);
  linkEnded.on('drop the pictures', dropPictures);
  publish('HalcyraPortraits', portraits);
  publish('HalcyraPhotoPicker', pickPhoto);
  publish('HalcyraPhotoCut', cutPhoto);
}
