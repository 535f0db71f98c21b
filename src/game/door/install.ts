/*
 * Fills the door with the game's own functions, in four groups: threads, people, pictures and
 * set-up. Code that knows only the door then reaches the game through them, so provideDoor has to
 * run before such code asks.
 */
import { door } from '../../core/door';
import { gameLoadSeq, saveRead } from '../../core/host-env';
import { session } from '../../core/session';
import { portraitAddresses } from '../portraits/addresses';
import { storedPhoto } from '../portraits/album';
import { setZoiPhoto } from '../portraits/photos/wait';
import { contactsRead, refreshContacts } from '../town/contacts';
import { nameLater } from '../town/names';
import { goneSet, knownGone, romanceAgesOk, tooYoung } from '../town/world';
import { setUp } from './set-up';
import { threads } from './threads';

/**
 * Joins load number and Zoi, as in 3_52; empty while the owner is missing or doubted, or the save
 * is unread.
 */
function played(): string {
  const somebody = session.ownerId && !session.ownerDoubted && saveRead();
  return somebody ? `${gameLoadSeq()}_${session.ownerId}` : '';
}

/** The game's side of the door. */
export function provideDoor(): void {
  door.provide('threads', threads);
  door.provide('people', {
    played,
    tooYoung,
    goneSet,
    isGone: knownGone,
    askName: nameLater,
    contactsRead,
    refreshContacts,
    romanceAgesOk,
  });
  door.provide('pictures', {
    sources: portraitAddresses,
    hasPhoto: (id) => storedPhoto(id) !== '',
    // An empty string means that no error was reported.
    setPhoto: (id, photo) => setZoiPhoto(id, photo).error ?? '',
  });
  door.provide('setUp', setUp);
}
