/** The photos chosen on the phone that the game has not taken yet. An empty one is a removal. */
import { replica } from '../replica/record';
import { Stored } from './stored';

const photos = new Stored('hc_photo_sending');
/** The save that each was chosen in: in another, the same id is somebody else. */
const saves = new Stored('hc_photo_save');
/** The fingerprints that the game may have without a newer choice: its last one, and those of earlier choices here. */
const replaced = new Stored('hc_photo_replaced');

const lists = [photos, saves, replaced];

const openSave = (): string => replica.session.saveId ?? '';

function store(): void {
  for (const list of lists) list.save();
}

export const waiting = {
  ids: (): string[] => [...photos.keys()],
  inAnySave: (id: string): string | undefined => photos.get(id),
  /** Only while the save that it was chosen in is the open one. */
  here: (id: string): string | undefined =>
    (saves.get(id) || openSave()) === openSave() ? photos.get(id) : undefined,
  add(id: string, photo: string, replacedPrint: string): void {
    const earlier = waiting.here(id) === undefined ? undefined : replaced.get(id);
    replaced.set(id, [earlier, replacedPrint].join());
    photos.set(id, photo);
    saves.set(id, openSave());
    store();
  },
  /** The game's photo with that fingerprint was chosen after the one that waits. */
  isOlderThan: (id: string, print: string): boolean => replaced.get(id)?.split(',').includes(print) === false,
  remove(id: string): void {
    for (const list of lists) list.delete(id);
    store();
  },
  load(): void {
    for (const list of lists) list.load();
  },
  forget(): void {
    for (const list of lists) list.forget();
  },
};
