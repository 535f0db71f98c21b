/** The Ruza' photos of one playthrough, kept in the settings store and mirrored in the backup. */
import { jsonOf } from '../../ai/json';
import { render } from '../../chrome/screens';
import { errorText, isZoi } from '../../core/basics/text';
import { call } from '../../core/command';
import { host } from '../../core/host-env';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { reloadCard } from '../../screens/open-profile';
import { cleanPhoto, PHOTO_UNUSABLE, photoFile, photoGood, photoPrint } from '../../world/portraits/photo';
import { photoHeal } from './picker';
import { cleanedName, pathName } from './slots';

export const STILL_LOADING = 'The game is still loading. Try again in a moment.';

interface Album {
  folder: string;
  section: string;
  photos: Map<string, string>;
  /** What "index" names: also a photo that could not be read this time. */
  listed: Set<string>;
  /** Settles once `listed` may be written over "index". */
  indexKnown: Promise<unknown> | null;
  loading: boolean;
}

const READ_AT_ONCE = 4;

let album: Album | null = null;

const newAlbum = (folder: string, section: string): Album => ({
  folder,
  section,
  photos: new Map(),
  listed: new Set(),
  indexKnown: null,
  loading: true,
});

const photoSection = (name: string) => `ui/phone/photos_${name}`;

async function cfgGet({ section }: Album, key: string): Promise<string> {
  const stored = await call('uimod.cfg_load', { mod_id: host.wf?.MOD_ID, section, key });
  return typeof stored?.value === 'string' ? stored.value : '';
}

function cfgPut({ section }: Album, key: string, value: string): void {
  void call('uimod.cfg_save', { mod_id: host.wf?.MOD_ID, section, key, value });
}

function idsIn(index: string): string[] {
  const ids = jsonOf(index);
  return Array.isArray(ids) ? ids.map(String).filter(isZoi) : [];
}

/** False when the read gave no text: there is no index yet, or the read failed. */
async function readIndex(from: Album): Promise<boolean> {
  const index = await cfgGet(from, 'index');
  for (const id of idsIn(index)) from.listed.add(id);
  return index !== '';
}

/** An index that gave no text is read once more first, or one failed read would lose every other photo. */
async function writeIndex(to: Album, changed: readonly string[]): Promise<string[]> {
  to.indexKnown ??= readIndex(to);
  await to.indexKnown;
  for (const id of changed) to.listed[to.photos.has(id) ? 'add' : 'delete'](id);
  const ids = [...to.listed];
  cfgPut(to, 'index', JSON.stringify(ids));
  return ids;
}

/** False when there is no index yet. One read that gives no text may only have failed. */
async function readPhotos(from: Album): Promise<boolean> {
  const known = (await readIndex(from)) || (await readIndex(from));
  if (known) from.indexKnown = Promise.resolve();
  const unread = [...from.listed];
  const read = async () => {
    for (let id = unread.shift(); id; id = unread.shift()) {
      const photo = await cfgGet(from, id);
      if (photoGood(photo)) from.photos.set(id, photo);
    }
  };
  // A few at a time, or a big album would hold up whatever a screen reads meanwhile.
  await Promise.all(Array.from({ length: READ_AT_ONCE }, read));
  return known;
}

function addPhotos(to: Album, photos: [id: string, photo: string][]): void {
  for (const [id, photo] of photos) {
    to.photos.set(id, photo);
    cfgPut(to, id, photo);
  }
}

/** Each side gets the photos that only the other has. */
async function mirror(stored: Album): Promise<void> {
  const backup = services.HalcyraBackup;
  if (!backup?.photoAll) return;
  const copies = (await backup.photoAll(stored.folder)) ?? {};
  const onlyStored = [...stored.photos].filter(([id]) => !copies[id]);
  const onlyCopied = Object.entries(copies).filter(
    ([id, photo]) => isZoi(id) && !stored.photos.has(id) && photoGood(photo),
  );
  addPhotos(stored, onlyCopied);
  const ids = await writeIndex(stored, [...stored.photos.keys()]);
  for (const [id, photo] of onlyStored) backup.photoPut?.(stored.folder, id, photo);
  if (onlyStored.length || Object.keys(copies).length) backup.photoIndexPut?.(stored.folder, ids);
}

/** Older photos may still stand under the cleaned name alone. They stay there, since others may share it. */
async function takeOver(to: Album): Promise<void> {
  const shared = newAlbum(to.folder, photoSection(cleanedName(to.folder)));
  if (shared.section === to.section) return;
  await readPhotos(shared);
  addPhotos(
    to,
    [...shared.photos].filter(([id]) => !to.photos.has(id)),
  );
  await writeIndex(to, [...to.photos.keys()]);
}

function showPhotos(): void {
  render();
  reloadCard();
}

export async function loadZoiPhotos(folder: string): Promise<void> {
  const section = photoSection(pathName(folder));
  if (album?.section === section) return;
  const opened = newAlbum(folder, section);
  album = opened;
  try {
    const known = await readPhotos(opened);
    if (album === opened) await mirror(opened);
    // What the backup has is surely this playthrough's own, so it comes first.
    if (album === opened && !known) await takeOver(opened);
  } catch (error) {
    log.warn('portraits', 'the stored photos could not be read', errorText(error));
  }
  opened.loading = false;
  if (album !== opened) return;
  for (const photo of opened.photos.values()) photoHeal(photo);
  showPhotos();
}

export function closeAlbum(): void {
  album = null;
}

/** A photo that is stored before this would be undone by those being read. */
export const photosRead = (): boolean => album?.loading === false;

export const storedPhoto = (id: string): string => album?.photos.get(id) ?? '';

function refuse(why: string, words: string, data?: unknown): string {
  log.warn('portraits', `photo refused: ${why}`, data);
  return words;
}

/** An empty photo removes it. Gives the words of a refusal. */
export function storePhoto(id: string, given: unknown): string {
  if (!isZoi(id)) return refuse('not a Zoi', 'That Zoi cannot have a photo.');
  if (!album) return refuse('the playthrough is not known yet', STILL_LOADING);
  const photo = cleanPhoto(given);
  const { length } = photo;
  if (photo && !photoGood(photo)) return refuse('not a usable picture', PHOTO_UNUSABLE, { length });

  const { folder, photos } = album;
  if (photo) photos.set(id, photo);
  else photos.delete(id);
  cfgPut(album, id, photo);
  services.HalcyraBackup?.photoPut?.(folder, id, photo);
  void writeIndex(album, [id]).then((ids) => services.HalcyraBackup?.photoIndexPut?.(folder, ids));
  showPhotos();
  log.info('portraits', photo ? 'photo set for a Zoi' : 'photo removed from a Zoi', { id, length });
  return '';
}

/** A picture file's value names the file and the crop, and a change of either is a change of very few characters. */
const printOf = (photo: string) => (photoFile(photo) ? photo : photoPrint(photo));

/** JSON leaves it out: a phone that is told of no photos drops its own. */
const NOT_READ: Record<string, string> = Object.defineProperty({}, 'toJSON', { value: () => undefined });

/** Lets the phone see which photos changed without being sent them. */
export const photoVersions = (): Record<string, string> =>
  album && photosRead()
    ? Object.fromEntries([...album.photos].map(([id, photo]) => [id, printOf(photo)]))
    : NOT_READ;
