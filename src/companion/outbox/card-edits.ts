/** What is typed on a card here waits for the game, where the player may write something else there meanwhile. */
import { oneLine } from '../../chatkit/words';
import { asText, isRecord } from '../../core/basics/text';
import type { ArgsOf, OpName } from '../link/protocol/ops';
import { makeEdit } from '../replica/memory';
import { replica } from '../replica/record';
import { originNow } from './ask';
import { type Entry, type Origin, sameZoi } from './rules';

/** Where a text stands in the memory part of the replica. */
type Place = readonly string[];
type Edit = Pick<Entry, 'op' | 'args'>;

/** The requests that tell the game which words they may replace. */
type TakesWords = {
  [Name in OpName]: Required<ArgsOf<Name>> extends { was: string[] } ? Name : never;
}[OpName];

const PLACES: { [Name in TakesWords | 'memory.saveProfile']: (args: ArgsOf<Name>) => Place | null } = {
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
  (PLACES as { [op: string]: ((args: object) => Place | null) | undefined })[op]?.(args) ?? null;

/** What a card says of somebody is the save's. The rest is the played Zoi's own. */
const keyOf = (place: Place, { saveId, ownerId }: Origin): string =>
  [saveId, place[0] === 'profiles' ? '' : ownerId, ...place].join('/');

export const sameText = (a: Entry, b: Entry): boolean => {
  const [one, other] = [placeOf(a), placeOf(b)];
  return Boolean(one && other && keyOf(one, a.origin) === keyOf(other, b.origin));
};

/** By text, all the words that it was given here. The game may tell of the last ones a second or more later. */
const known = new Map<string, string[]>();

const knownOf = (place: Place, origin: Origin): string[] => known.get(keyOf(place, origin)) ?? [];

export function learnWords({ op, args, origin, was }: Entry): void {
  const place = placeOf({ op, args });
  if (place && was) known.set(keyOf(place, origin), [...knownOf(place, origin), ...was]);
}

function wordsAt(place: Place): string {
  const found = place.reduce<unknown>((part, step) => {
    if (Array.isArray(part)) return part.find(({ id }) => id === step);
    return isRecord(part) ? part[step] : undefined;
  }, replica.memory);
  return oneLine(isRecord(found) ? `${found.t} ${found.v}` : asText(found ?? ''));
}

/** Makes the edit in the replica. For a text of a card it gives the words before and after. */
export function rewrite(edit: Edit): string[] | undefined {
  const place = placeOf(edit);
  const before = place && wordsAt(place);
  makeEdit(edit);
  return place && before !== null ? [before, wordsAt(place)] : undefined;
}

/** The game tells the phone only of the played Zoi's own memories, and of what the cards say in their save. */
export const isTold = ({ op, origin }: Entry): boolean =>
  op === 'memory.saveProfile' ? origin.saveId === originNow()?.saveId : sameZoi(origin, originNow());

/** Where the phone cannot look itself, the game is told which words it may replace. */
export const argsOf = (entry: Entry): object =>
  entry.waits && entry.was && !isTold(entry) ? { ...entry.args, was: entry.was } : entry.args;

/** The game has words that are neither the old ones nor from here. */
export function isOutdated(entry: Entry): boolean {
  const place = entry.waits && entry.was ? placeOf(entry) : null;
  return place !== null && !knownOf(place, entry.origin).includes(wordsAt(place));
}
