import { distinct } from '../../chatkit/words';
import { guarded } from '../../core/async';
import { msSince } from '../../core/basics/numbers';
import { isRecord } from '../../core/basics/text';
import { device } from '../../core/host-env';
import { link } from '../link';
import { QUEUEABLE } from '../link/protocol/ops';
import { replica } from '../replica/record';
import { minuteNow, originNow, readdressed } from './ask';
import { learnWords, sameText } from './card-edits';
import { boxIsRecent, notDone } from './not-done';
import {
  aged,
  type Entry,
  isAhead,
  isCounted,
  isGivenUp,
  isReady,
  isText,
  isUnsaid,
  type Origin,
  sameZoi,
  turn,
} from './rules';
import { givenUpWords, leftOverWords } from './words';

const OUTBOX_KEY = 'hc_outbox';
/** The texts that do not wait stand apart from the rest, as they always have. */
const UNSENT_KEY = 'hc_unsent';
const STORE_AGES_MS = 600_000;
/** A game that has not named its day by then never does, and nothing waits for it any longer. */
const DAY_WITHIN_MS = 60_000;
/** A save counts as the one being played once it has been open this long, and for this many snapshots. */
const SETTLED = { ms: 60_000, snapshots: 3 };

export const outbox = {
  /**
   * Every change made here that the game has not answered yet, and every text that no snapshot has held yet, in the
   * order they were made, which is the order they go in.
   */
  entries: [] as Entry[],
  passing: false,
  /** The game has answered a hello since it came back: only then is it known what it holds. */
  open: false,
};

const noted = {
  storedAt: 0,
  openSave: { save: '', since: 0, snapshots: 0 },
  /** Since when the open save has had no day; zero while it has one. */
  dayless: 0,
  toldCounts: '',
};
const countListeners: ((count: number) => void)[] = [];

export const waiting = (): Entry[] => outbox.entries.filter(({ waits }) => waits);

const countedTexts = (): Entry[] => waiting().filter((entry) => isCounted(entry, originNow()));

export const waitingCount = (): number => countedTexts().length;

/** Until the game's day is known, nobody can tell whether an older copy was loaded, and whatever waits is early. */
export function isEarly(entry: Entry): boolean {
  const isDayless = noted.dayless > 0 && msSince(noted.dayless) >= DAY_WITHIN_MS;
  return isAhead(entry, minuteNow() ?? (isDayless ? Infinity : -Infinity));
}

/** Those that an open game doesn't get either, for it shows another Zoi, another save or an older copy of theirs. */
export const waitingElsewhere = (): number =>
  countedTexts().filter((entry) => !isReady(entry, originNow()) || isEarly(entry)).length;

const counts = (): string => `${waitingCount()} ${waitingElsewhere()}`;

const tell = (listener: (count: number) => void) =>
  guarded('outbox', 'a listener', () => listener(waitingCount()));

function tellCount(): void {
  if (counts() === noted.toldCounts) return;
  noted.toldCounts = counts();
  countListeners.forEach(tell);
}

export function onCount(listener: (count: number) => void, atOnce = false): void {
  countListeners.push(listener);
  if (atOnce) tell(listener);
}

/** The game may have it, and no snapshot has held it yet: the next one would wipe it, words and all. */
const hasGone = (entry: Entry): boolean => isText(entry) && !entry.waits;

function write(): void {
  noted.storedAt = Date.now();
  // Only the page knows what else a text was called, and the copy outlasts it.
  const entries = outbox.entries.map((entry) => ({ ...entry, args: readdressed(entry.args) }));
  const gone = entries.filter(hasGone);
  device.setJson(
    OUTBOX_KEY,
    entries.filter((entry) => !hasGone(entry)),
  );
  if (gone.length > 0) device.setJson(UNSENT_KEY, gone);
  else device.remove(UNSENT_KEY);
}

/** After every change of the entries. */
export function storeOutbox(): void {
  write();
  tellCount();
}

/** Whatever is made for that Zoi now has to go behind what waits, or the older would have the last word. */
export const isWaitedFor = (origin: Origin): boolean =>
  waiting().some((entry) => sameZoi(entry.origin, origin));

/** A text that is still being written on a card need not go in every wording. A profile's patch may be of another part. */
function replaceLast(entry: Entry): void {
  const last = outbox.entries[outbox.entries.length - 1];
  if (!last?.waits || !entry.waits || !last.was || !entry.was) return;
  if (last.op === 'memory.saveProfile' || !sameText(last, entry)) return;
  entry.was = distinct([...last.was, ...entry.was]);
  outbox.entries.pop();
}

export function enqueue(entry: Entry): void {
  replaceLast(entry);
  outbox.entries.push(entry);
  learnWords(entry);
  storeOutbox();
}

export function dequeue(...gone: Entry[]): void {
  outbox.entries = outbox.entries.filter((entry) => !gone.includes(entry));
  storeOutbox();
}

function isEntry(entry: unknown): entry is Entry {
  if (!isRecord(entry) || typeof entry.op !== 'string') return false;
  return !('msg' in entry) || isRecord(entry.msg);
}

function readEntries(key: string): Entry[] {
  const stored: unknown = device.getJson(key);
  return Array.isArray(stored) ? stored.filter(isEntry) : [];
}

const hasOrigin = ({ origin }: Entry): boolean => Boolean(origin?.saveId && origin.ownerId);

const readGone = (): Entry[] =>
  readEntries(UNSENT_KEY)
    .filter(hasOrigin)
    .filter(isText)
    .map((text) => ({ ...text, waits: false }));

/** What names no Zoi cannot reach the right one, and an old Forget could erase what was remembered since. */
export function loadOutbox(): void {
  const stored = readEntries(OUTBOX_KEY);
  const addressed = stored.filter(hasOrigin);
  const kept = addressed.filter(({ op }) => QUEUEABLE.has(op));
  for (const entry of kept) turn(entry, 'queued');
  kept.forEach(learnWords);
  outbox.entries = [...readGone(), ...kept].sort((a, b) => a.at - b.at);
  if (kept.length === stored.length) return;
  storeOutbox();
  notDone(leftOverWords(stored.length - addressed.length, addressed.length - kept.length));
}

function noteOpenSave(now: number): void {
  const { saveId = '' } = replica.session;
  const save = link.status().game ? saveId : '';
  noted.dayless = save && originNow() && minuteNow() === null ? noted.dayless || now : 0;
  if (save === noted.openSave.save) noted.openSave.snapshots++;
  else noted.openSave = { save, since: now, snapshots: 0 };
}

/** Nothing is deleted for a save that was only looked into, nor while its box could not be shown. */
function givenUp(now: number): Entry[] {
  const { save, since, snapshots } = noted.openSave;
  const played = originNow();
  const settled = save && played && now - since >= SETTLED.ms && snapshots >= SETTLED.snapshots;
  if (!settled || outbox.passing || boxIsRecent()) return [];
  return waiting().filter((entry) => isGivenUp(entry, played));
}

/** After every snapshot: ages what waits, and gives up on what has waited two months for another save. */
export function expire(): void {
  const now = Date.now();
  noteOpenSave(now);
  const reachedMark = waiting().filter((entry) => aged(entry, now)).length > 0;
  const gone = givenUp(now);
  const storeDue = now - noted.storedAt >= STORE_AGES_MS || noted.storedAt > now;
  if (reachedMark || gone.length > 0) dequeue(...gone);
  else if (storeDue && outbox.entries.length > 0) write();
  tellCount();
  const told = gone.filter((entry) => !isUnsaid(entry)).length;
  if (told > 0) notDone(givenUpWords(told));
}
