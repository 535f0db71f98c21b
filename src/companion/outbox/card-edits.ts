/** What is typed on a card here waits for the game, where the player may write something else there meanwhile. */
import { oneLine } from '../../chatkit/words';
import { asText, isRecord } from '../../core/basics/text';
import type { ArgsOf, OpName } from '../link/protocol/ops';
import { replica } from '../replica/record';
import { originNow } from './ask';
import { type Entry, type Origin, sameZoi } from './rules';

/** Where a text stands in the memory part of the replica. */
type Place = readonly string[];
type Edit = Pick<Entry, 'op' | 'args'>;

const PLACES: { [Name in OpName]?: (args: ArgsOf<Name>) => Place | null } = {
  'memory.setNickname': ({ about }) => ['people', about, 'nickname'],
  'memory.setNotes': ({ about }) => ['people', about, 'notes'],
  'memory.setOpinion': ({ about }) => ['people', about, 'opinion', 't'],
  'memory.setSummary': ({ about }) => ['people', about, 'mem', 'summary'],
  // A card is saved row by row.
  'memory.saveProfile'({ id, patch: { sections = {}, unlinked, ...texts } }) {
    const [section, field] = [Object.keys(sections)[0], Object.keys(texts)[0]];
    if (section) return ['profiles', id, 'sections', section];
    return field ? ['profiles', id, field] : null;
  },
};

const placeOf = ({ op, args }: Edit): Place | null =>
  (PLACES[op] as ((args: object) => Place | null) | undefined)?.(args) ?? null;

/** What a card says of somebody is the save's. The rest is the played Zoi's own. */
const keyOf = (place: Place, { saveId, ownerId }: Origin): string =>
  [saveId, place[0] === 'profiles' ? '' : ownerId, ...place].join('/');

export const sameText = (a: Entry, b: Entry): boolean => {
  const [one, other] = [placeOf(a), placeOf(b)];
  return Boolean(one && other && keyOf(one, a.origin) === keyOf(other, b.origin));
};

/** By text, all the words that it was given here. The game may tell of the last ones a second or more later. */
const known = new Map<string, string[]>();

export function learnWords(entry: Entry): void {
  const place = placeOf(entry);
  if (place && entry.was) known.set(keyOf(place, entry.origin), entry.was);
}

function wordsAt(place: Place): string {
  const found = place.reduce<unknown>((part, step) => {
    if (Array.isArray(part)) return part.find(({ id }) => id === step);
    return isRecord(part) ? part[step] : undefined;
  }, replica.memory);
  return oneLine(isRecord(found) ? `${found.t} ${found.v}` : asText(found ?? ''));
}

/** Makes the change in the replica. For a text of a card it gives what the game may hold there until it has this. */
export function rewrite(edit: Edit, change: () => void): string[] | undefined {
  const [place, now] = [placeOf(edit), originNow()];
  const before = place && wordsAt(place);
  change();
  if (!place || !now || before === null) return undefined;
  return [...(known.get(keyOf(place, now)) ?? []), before, wordsAt(place)];
}

/** The game has words that are neither the old ones nor from here. It tells of the played Zoi's own texts only. */
export function isOutdated(entry: Entry): boolean {
  const [place, now] = [placeOf(entry), originNow()];
  if (!entry.was || !place || !now) return false;
  const isTold = place[0] === 'profiles' || sameZoi(entry.origin, now);
  return isTold && !known.get(keyOf(place, entry.origin))?.includes(wordsAt(place));
}
