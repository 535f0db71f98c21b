/** The photos chosen on the phone that the game has not taken yet. An empty one is a removal. */
import { replica } from '../replica/record';
import { Stored } from './stored';

const photos = new Stored('hc_photo_sending');
/** The save that each was chosen in: in another, the same id is somebody else. */
const saves = new Stored('hc_photo_save');

const openSave = (): string => replica.session.saveId ?? '';

function store(): void {
  saves.save();
  photos.save();
}

export const waiting = {
  ids: (): string[] => [...photos.keys()],
  inAnySave: (id: string): string | undefined => photos.get(id),
  /** Only while the save that it was chosen in is the open one. */
  here: (id: string): string | undefined =>
    (saves.get(id) || openSave()) === openSave() ? photos.get(id) : undefined,
  add(id: string, photo: string): void {
    photos.set(id, photo);
    saves.set(id, openSave());
    store();
  },
  remove(id: string): void {
    photos.delete(id);
    saves.delete(id);
    store();
  },
  load(): void {
    photos.load();
    saves.load();
  },
  forget(): void {
    photos.forget();
    saves.forget();
  },
};
