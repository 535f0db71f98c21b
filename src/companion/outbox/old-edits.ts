/** What is typed on a card here waits for the game, where the player may write something else there meanwhile. */
import { oneLine } from '../../chatkit/words';
import { asText, isRecord } from '../../core/basics/text';
import { device } from '../../core/host-env';
import type { Context } from '../link/protocol/op';
import type { ArgsOf, OpName } from '../link/protocol/ops';
import { replica } from '../replica/record';
import type { Applying } from '../replica/steps';
import { minuteNow, originNow } from './ask';
import { dequeue, isEarly, outbox } from './queue';
import { type Entry, sameZoi } from './rules';

/** Where a text stands in the memory part of the replica. */
type Place = readonly string[];
type Edit = Pick<Entry, 'op' | 'args'>;

/** A text that was changed here, and all that the game may hold of it without a newer change of its own. */
interface Rewritten extends Context {
  place: Place;
  words: string[];
}

const REWRITTEN_KEY = 'hc_rewritten';

const PLACES: { [Name in OpName]?: (args: ArgsOf<Name>) => Place[] } = {
  'memory.setNickname': ({ about }) => [['people', about, 'nickname']],
  'memory.setNotes': ({ about }) => [['people', about, 'notes']],
  'memory.setOpinion': ({ about }) => [['people', about, 'opinion', 't']],
  'memory.saveProfile': ({ id, patch: { sections = {}, unlinked, ...texts } }) => [
    ...Object.keys(texts).map((field) => ['profiles', id, field]),
    ...Object.keys(sections).map((section) => ['profiles', id, 'sections', section]),
  ],
};

const placesOf = ({ op, args }: Edit): Place[] =>
  (PLACES[op] as ((args: object) => Place[]) | undefined)?.(args) ?? [];

/** What a card says of somebody is the save's. The rest is the played Zoi's own, and told only of them. */
const isTold = (place: Place, of: Context, now: Context): boolean =>
  place[0] === 'profiles' ? of.saveId === now.saveId : sameZoi(of, now);

const isAt =
  (place: Place) =>
  (text: Pick<Rewritten, 'place'>): boolean =>
    text.place.join('/') === place.join('/');

const cards = { rewritten: [] as Rewritten[] };

const toldOf = (now: Context): Rewritten[] => cards.rewritten.filter((text) => isTold(text.place, text, now));

function store(rewritten: Rewritten[]): void {
  cards.rewritten = rewritten;
  if (rewritten.length > 0) device.setJson(REWRITTEN_KEY, rewritten);
  else device.remove(REWRITTEN_KEY);
}

export function loadRewritten(): void {
  const stored: unknown = device.getJson(REWRITTEN_KEY);
  const isWhole = (text: unknown): text is Rewritten =>
    isRecord(text) && Array.isArray(text.place) && Array.isArray(text.words);
  cards.rewritten = Array.isArray(stored) ? stored.filter(isWhole) : [];
}

const changes = (entry: Entry, text: Omit<Rewritten, 'words'>): boolean =>
  isTold(text.place, entry.origin, text) && placesOf(entry).some((place) => isAt(place)(text));

/** The old words that guard an edit which still waits stay with it. */
export const forgetRewritten = (): void =>
  store(cards.rewritten.filter((text) => outbox.entries.some((entry) => changes(entry, text))));

function wordsAt(place: Place): string {
  const found = place.reduce<unknown>((part, step) => {
    if (Array.isArray(part)) return part.find(({ id }) => id === step);
    return isRecord(part) ? part[step] : undefined;
  }, replica.memory);
  return oneLine(isRecord(found) ? `${found.t} ${found.v}` : asText(found ?? ''));
}

/** Makes the change in the replica. */
export function rewrite(edit: Edit, change: () => void): void {
  const now = originNow();
  const texts = placesOf(edit).map((place) => ({ place, before: wordsAt(place) }));
  change();
  if (!now) return;
  const { saveId, ownerId } = now;
  // An older copy may be played on until it gets what waits for a newer one, and these words are the newer ones there.
  const waitsForNewer = (entry: Entry) => minuteNow() !== null && isEarly(entry);
  const replaced = outbox.entries.filter(
    (entry) => waitsForNewer(entry) && texts.some(({ place }) => changes(entry, { saveId, ownerId, place })),
  );
  if (replaced.length > 0) dequeue(...replaced);
  for (const { place, before } of texts) {
    const known = toldOf(now).find(isAt(place));
    if (known) known.words.push(wordsAt(place));
    else cards.rewritten.push({ saveId, ownerId, place, words: [before, wordsAt(place)] });
  }
  store(cards.rewritten);
}

/** Drops the edits of a text for which the game has words that are neither the old ones nor from here. */
export function dropOldEdits({ snapshot, cached }: Applying): void {
  const now = originNow();
  if (!now || cached) return;
  // An older copy of the save has old words, which say nothing of what waits for a newer one.
  const isForNewer = (text: Rewritten) =>
    outbox.entries.some((entry) => isEarly(entry) && changes(entry, text));
  const told = toldOf(now).filter((text) => !isForNewer(text));
  const news = told.filter(({ place, words }) => !words.includes(wordsAt(place)));
  const settled = told.filter(
    ({ place, words }) => snapshot.memory && words.slice(-1).includes(wordsAt(place)),
  );
  const old = outbox.entries.filter((entry) => news.some((text) => changes(entry, text)));
  if (old.length > 0) dequeue(...old);
  const over = [...news, ...settled];
  if (over.length > 0) store(cards.rewritten.filter((text) => !over.includes(text)));
}

/** The phone is told only of the played Zoi, so for another one the game has to look for newer words itself. */
export function withKnownWords(entry: Entry): Entry {
  const now = originNow();
  const [place] = placesOf(entry);
  if (!now || !place || isTold(place, entry.origin, now)) return entry;
  const text = cards.rewritten.filter((own) => sameZoi(own, entry.origin)).find(isAt(place));
  return text ? { ...entry, args: { ...entry.args, was: text.words } } : entry;
}
