import { isRecord } from '../../core/basics/text';
import { device } from '../../core/host-env';
import { session } from '../../core/session';
import type { KeptParts } from '../link/protocol/snapshot';
import { plainSettings } from './plain-settings';
import { readParts } from './read-snapshot';
import { playedId, replica } from './record';

const CACHE_KEY = 'hc_snapshot';
/** In characters. Storing more holds the page up for several frames. */
const LONG_COPY = 250_000;
const LONG_COPY_WAIT_MS = 2000;
/** A slow phone would stutter at each write, so writing gets at most a fiftieth of the time. */
const WRITE_SHARE = 50;
/** In characters. The phone stores some five million in all, and a longer copy would leave no room for anything else. */
const TOO_LONG = 4_000_000;
/** Of each chat, when not all fit: the first number that makes the copy short enough. */
const NEWEST_TEXTS = [50, 20, 5, 2];

const cache = { length: 0, tookMs: 0, due: undefined as ReturnType<typeof setTimeout> | undefined };

/** With the people and their groups that only the phone's own read of Contacts has learned. */
function written(parts: KeptParts): string {
  const isShown = playedId() !== null && playedId() === session.ownerId;
  const told = isShown ? { ...parts.session, known: session.known } : parts.session;
  return JSON.stringify({ ...parts, session: told, cfg: plainSettings(parts.cfg) });
}

function withNewestTexts(newest: number, { threads, talk, ...parts }: KeptParts): KeptParts {
  const cut = Object.entries(threads).map(([key, thread]) => [
    key,
    { ...thread, msgs: thread.msgs.slice(-newest) },
  ]);
  const history = talk.history?.slice(-newest);
  return { ...parts, threads: Object.fromEntries(cut), talk: { ...talk, history } };
}

function store(): void {
  let copy = written(replica);
  cache.length = copy.length;
  for (const newest of NEWEST_TEXTS) {
    if (copy.length <= TOO_LONG && device.set(CACHE_KEY, copy)) return;
    copy = written(withNewestTexts(newest, replica));
  }
  device.set(CACHE_KEY, copy);
}

/** Keeps the replica for the next start, when the game may be closed. */
export function writeCache(): void {
  clearTimeout(cache.due);
  cache.due = undefined;
  const began = performance.now();
  store();
  cache.tookMs = performance.now() - began;
}

/** One answer brings several snapshots a second: a long copy is written once for a run of them. */
export function cacheSnapshot(): void {
  if (cache.length < LONG_COPY || document.hidden) writeCache();
  else cache.due ??= setTimeout(writeCache, Math.max(LONG_COPY_WAIT_MS, WRITE_SHARE * cache.tookMs));
}

/** An app that leaves the screen may be killed without another word. */
export function writeWhatIsDue(): void {
  if (cache.due !== undefined) writeCache();
}

/** Without what was only passing when the copy was made: with the game closed, nothing would end it. */
export function readCache(): Partial<KeptParts> | null {
  const stored = device.getJson(CACHE_KEY);
  if (!isRecord(stored)) return null;
  const parts = readParts(stored, replica);
  const { session, talk } = parts;
  if (session?.incoming && session.incoming.at + session.incoming.ms <= Date.now()) session.incoming = null;
  if (talk) talk.typing = false;
  return parts;
}
