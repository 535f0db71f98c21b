/** The Ruza' pictures. Each travels over the link once, and is kept small so that it shows with the game closed. */

import { fresh } from '../../core/async';
import { msSince } from '../../core/basics/numbers';
import { isRecord } from '../../core/basics/text';
import { door } from '../../core/door';
import { device } from '../../core/host-env';
import { lockPortrait } from '../../screens/lock';
import { reloadCard } from '../../screens/open-profile';
import { cleanPhoto, JPEG_START, photoPrint } from '../../world/portraits/photo';
import { link } from '../link';
import { shrink } from './cut';
import { Stored } from './stored';
import { waiting } from './waiting';

const PICTURES = 'hc_portraits';
const STAMP = 'hc_portrait_stamp';
const CROPS_FETCHED = 'hc_portrait_crops';
/** The newest ones are kept for the next start. The others last for this run of the app. */
const MOST_KEPT = 200;
const RETRY_MS = { noneYet: 60_000, failed: 15_000 };
const RETRIES = 6;
/** A snapshot this soon after a choice may have been made before it. */
const CHOICE_HOLDS_MS = 10_000;

/** What is known of one Zoi's picture in this run of the app. */
interface Marks {
  asked?: boolean;
  /** The game has copied its portraits since. The kept one shows until the new one comes. */
  stale?: boolean;
  failures: number;
  /** Grows whenever the picture is replaced, so that an answer on its way is not laid over the new one. */
  changes: number;
  /** When the player last chose a photo here. */
  chosenAt: number;
}

const kept = new Stored(PICTURES);
/** The fingerprints of those that are photos chosen for a Zoi, in the game or here. */
const prints = new Stored('hc_portrait_vers');
const marks = new Map<string, Marks>();
let lastStamp = '';

export const addressOf = (photo: string): string => photo && JPEG_START + photo;

/** A card and the lock screen fill themselves, and no ordinary redraw reaches them. */
export function redraw(): void {
  door.session.apply({});
  reloadCard();
  lockPortrait();
}

function marksOf(id: string): Marks {
  const known = marks.get(id) ?? { failures: 0, changes: 0, chosenAt: -Infinity };
  marks.set(id, known);
  return known;
}

/** As many as fit. */
function store(): void {
  prints.save();
  for (let newest = MOST_KEPT; newest >= 1; newest /= 2) if (kept.save(Math.floor(newest))) return;
}

/** What the player wrote is lost for good, while the game can give a picture again: half of those stored go. */
export function makeRoom(forKey: string): boolean {
  const stored = Object.keys(device.getJson(PICTURES) ?? {}).length;
  return forKey !== PICTURES && stored > 0 && kept.save(Math.floor(stored / 2));
}

/** An empty picture is fetched when a screen next asks for it. */
function replace(id: string, picture: string, print: string): void {
  const mark = marksOf(id);
  Object.assign(mark, { asked: false, stale: false, changes: mark.changes + 1 });
  if (picture) kept.set(id, picture);
  else kept.delete(id);
  if (print) prints.set(id, print);
  else prints.delete(id);
}

function askAgainIn(ms: number, id: string): void {
  const mark = marksOf(id);
  mark.failures++;
  setTimeout(() => {
    mark.asked = false;
    if (mark.failures <= RETRIES && !kept.has(id)) redraw();
  }, ms);
}

async function fetchPortrait(id: string): Promise<void> {
  const mark = marksOf(id);
  const unchanged = fresh(() => [mark.changes]);
  mark.asked = true;
  const answer = await link.request('portrait', { id }).catch(() => 'failed' as const);
  if (!unchanged()) return;
  if (answer === 'failed') return askAgainIn(RETRY_MS.failed, id);
  if (!answer?.data) return askAgainIn(RETRY_MS.noneYet, id);
  mark.failures = 0;
  const picture = await shrink(answer.data, answer.crop);
  if (!picture || !unchanged()) return;
  kept.set(id, picture);
  mark.stale = false;
  store();
  redraw();
}

/** The picture at once, or nothing while it is fetched: the screens are redrawn when it comes. */
export function src(zoi: string | number): string {
  const id = String(zoi);
  const photo = waiting.here(id);
  if (photo !== undefined) return addressOf(photo);
  const { asked, stale } = marksOf(id);
  if ((stale || !kept.has(id)) && !asked && link.started()) void fetchPortrait(id);
  return kept.get(id) ?? '';
}

export const printOf = (id: string): string => prints.get(id) ?? '';

export const custom = (id: string): boolean => Boolean(waiting.here(id) ?? printOf(id));

/** A photo that the player chose, as an address. An empty one brings the game's portrait back. */
export function put(id: string, picture: string): void {
  replace(id, picture, picture && photoPrint(cleanPhoto(picture)));
  marksOf(id).chosenAt = Date.now();
  store();
  redraw();
}

/** The game refused the choice, so whatever the game has is fetched again. */
export function takeBack(id: string): void {
  replace(id, '', '');
  marksOf(id).chosenAt = -Infinity;
  store();
}

/** When the game last copied its portraits. */
export function stamp(value: unknown): void {
  if (String(value) === lastStamp) return;
  lastStamp = String(value);
  device.set(STAMP, lastStamp);
  // A Zoi who had no portrait may have one now.
  for (const id of [...kept.keys(), ...marks.keys()])
    if (!prints.has(id)) Object.assign(marksOf(id), { stale: kept.has(id), asked: false });
  redraw();
}

/** Unless the game has a photo that was chosen later, which ends the wait. */
function waits(id: string, print: string): boolean {
  if (waiting.here(id) === undefined) return false;
  if (!waiting.isOlderThan(id, print)) return true;
  waiting.remove(id);
  return false;
}

/** The fingerprints of the photos that the game has. One that is new, changed or gone is fetched again. */
export function sync(photos: unknown): void {
  if (!isRecord(photos)) return;
  const told = (id: string) => String(photos[id] ?? '');
  const changed = [...new Set([...Object.keys(photos), ...prints.keys()])].filter(
    (id) =>
      told(id) !== printOf(id) && msSince(marksOf(id).chosenAt) >= CHOICE_HOLDS_MS && !waits(id, told(id)),
  );
  if (changed.length === 0) return;
  for (const id of changed) replace(id, '', told(id));
  store();
  redraw();
}

/** In another save the same ids are other people. The photos that wait for the game stay. */
export function dropPictures(): void {
  for (const list of [kept, prints]) list.forget();
  // An answer that is on its way belongs to the marks it was asked under.
  for (const mark of marks.values()) mark.changes++;
  marks.clear();
}

export function forget(): void {
  dropPictures();
  waiting.forget();
}

export function loadPictures(): void {
  lastStamp = device.get(STAMP) ?? '';
  for (const list of [kept, prints, waiting]) list.load();
  if (device.get(CROPS_FETCHED) === '1') return;
  // An earlier version kept the chosen photos without their crop.
  for (const id of prints.keys()) kept.delete(id);
  kept.save();
  device.set(CROPS_FETCHED, '1');
}
