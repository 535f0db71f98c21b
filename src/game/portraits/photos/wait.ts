/** A Zoi's photo is filed under the loaded playthrough, so one that is chosen before that is known waits for it. */
import { route } from '../../../chrome/screens';
import { sleep } from '../../../core/async';
import { msSince } from '../../../core/basics/numbers';
import { isZoi } from '../../../core/basics/text';
import { gameLoadSeq } from '../../../core/host-env';
import { log } from '../../../core/log';
import { photoNote } from '../../../screens/people/photo-menu';
import { cleanPhoto, jpegAddress, photoGood } from '../../../world/portraits/photo';
import { photosRead, storedPhoto, storePhoto } from '../album';
import { neverSaved, playthrough, playthroughPending } from '../playthrough';
import { syncPortraits } from '../sync';

const PHOTO_WAIT_MS = 90_000;
const PHOTO_STEP_MS = 500;
const PHOTO_NUDGE_MS = 3000;
const SAVE_FIRST = 'Save your game first, then choose the photo again.';

interface Wait {
  photo: string;
  began: number;
}

/** One wait for each Zoi: a later choice takes its place. */
const photoPending = new Map<string, Wait>();

export const photoPlayKnown = (): boolean => playthrough() !== '' && photosRead();

function photoCardNote(id: string, words: string, tone?: 'busy'): void {
  if (route.screen === 'profile' && route.profileId === id) photoNote(id, words, tone);
}

async function waitOut(
  stillWanted: () => boolean,
): Promise<'replaced' | 'dropped' | 'known' | 'unsaved' | 'never'> {
  const load = gameLoadSeq();
  let since = Date.now();
  let nudged = since;
  while (stillWanted()) {
    if (load !== gameLoadSeq()) return 'dropped';
    if (photoPlayKnown()) return 'known';
    if (neverSaved()) return 'unsaved';
    if (playthroughPending()) since = Date.now();
    else if (msSince(since) > PHOTO_WAIT_MS) return 'never';
    else if (msSince(nudged) >= PHOTO_NUDGE_MS) {
      nudged = Date.now();
      void syncPortraits();
    }
    await sleep(PHOTO_STEP_MS);
  }
  return 'replaced';
}

async function waitForPlaythrough(id: string, photo: string): Promise<void> {
  const wait = { photo, began: Date.now() };
  photoPending.set(id, wait);
  log.info('portraits', 'a photo waits for the playthrough', { id });
  photoCardNote(id, photo ? 'Saving your photo...' : 'Removing your photo...', 'busy');
  const end = await waitOut(() => photoPending.get(id) === wait);
  if (end === 'replaced') return log.info('portraits', 'a waiting photo was replaced', { id });
  photoPending.delete(id);
  if (end === 'known') {
    photoCardNote(id, storePhoto(id, photo));
    log.info('portraits', 'a waiting photo was applied', { id, ms: Date.now() - wait.began });
  } else if (end === 'dropped') {
    photoCardNote(id, '');
    log.info('portraits', 'a waiting photo was dropped: another save was loaded', { id });
  } else if (end === 'unsaved') {
    photoCardNote(id, SAVE_FIRST);
    log.info('portraits', 'a waiting photo was given up on: the game was never saved', { id });
  } else {
    photoCardNote(id, `Could not ${photo ? 'save' : 'remove'} your photo. Try again.`);
    log.warn('portraits', 'a waiting photo was given up on: the playthrough was never found', { id });
  }
}

/** Stores the photo now or as soon as it can be. A removal waits too, so that photos read later never undo it. */
export function setZoiPhoto(
  zoi: string | number,
  given: unknown,
): { ok: boolean; waiting?: true; error?: string } {
  const id = String(zoi);
  const photo = cleanPhoto(given);
  if (isZoi(id) && (!photo || photoGood(photo)) && !photoPlayKnown()) {
    if (neverSaved()) {
      // It may have been saved since the last look.
      void syncPortraits();
      return { ok: false, error: SAVE_FIRST };
    }
    // The phone sends its photo again until it is stored.
    if (photoPending.get(id)?.photo !== photo) void waitForPlaythrough(id, photo);
    return { ok: true, waiting: true };
  }
  if (photoPending.delete(id)) photoCardNote(id, '');
  const error = storePhoto(id, photo);
  return error ? { ok: false, error } : { ok: true };
}

/** A photo that is a picture file reaches the phone as the portrait instead. */
export const zoiPhoto = (id: string | number): string | null => jpegAddress(storedPhoto(String(id))) || null;
