/** Makes what came over the link, or out of the storage, fit to use. What cannot be read is left out. */
import { isRecord } from '../../core/basics/text';
import type { KeptParts, PersonMemory, Snapshot } from '../link/protocol/snapshot';
import { plainSettings } from './plain-settings';

type Loose = Record<string, unknown>;

const record = (value: unknown): Loose => (isRecord(value) ? value : {});
const list = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);
const records = (value: unknown): Loose[] => list(value).filter(isRecord);
/**
 * Numbers become strings, so an id sent as 42 matches the key "42". Anything else becomes an empty
 * string.
 */
const text = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? `${value}` : '';
const withWords = (value: unknown, field: string): unknown[] =>
  list(value).filter((entry) => isRecord(entry) && typeof entry[field] === 'string');

/** A record of records, each read by `read`, which may turn one down. */
function each<T>(value: unknown, read: (entry: Loose) => T | null): Record<string, T> {
  // An entry that is no record turns into false here, and one that `read` turns down is null. The
  // filter below drops both, so { a: {}, b: 5 } read as it is keeps only a.
  const entries = Object.entries(record(value)).map(([key, entry]) => [key, isRecord(entry) && read(entry)]);
  return Object.fromEntries(entries.filter(([, entry]) => entry));
}

const asItIs = (entry: Loose): Loose => entry;

function readThread(thread: Loose): Loose | null {
  const ids = list(thread.ids).map(text);
  // A thread is between exactly two ids. Null makes `each` leave the whole thread out.
  if (ids.length !== 2) return null;
  const [names, portraits, unread] = [thread.names, thread.portraits, thread.unread].map(record);
  const last = Number(thread.last) || 0;
  // The spread comes first, so the checked fields replace the raw ones while fields not named here
  // pass through unchanged.
  return { ...thread, ids, names, portraits, unread, last, msgs: withWords(thread.msgs, 't') };
}

/**
 * Only these five fields survive. A missing memory stays null, which openMemory later fills when
 * an edit needs it.
 */
const readPerson = ({
  nickname,
  opinion,
  notes,
  savedBy,
  mem,
}: Loose): Record<keyof PersonMemory, unknown> => ({
  nickname: text(nickname),
  opinion: isRecord(opinion) ? opinion : null,
  notes: text(notes),
  savedBy: text(savedBy),
  mem: isRecord(mem)
    ? { ...mem, summary: text(mem.summary), items: withWords(mem.items, 't'), upto: record(mem.upto) }
    : null,
});

/**
 * Matches keys that start with "player", except where "PhotoAt" follows, and keys that start with
 * "replyLang". Their values must be strings, so a number under playerPhotoAt may stay, but a
 * number under replyLang is dropped.
 */
const SETTINGS_IN_WORDS = /^(player(?!PhotoAt)|replyLang)/;

const readSettings = (cfg: Loose) =>
  Object.fromEntries(
    Object.entries(plainSettings(cfg)).filter(
      ([key, value]) => typeof value === 'string' || !SETTINGS_IN_WORDS.test(key),
    ),
  );

/** The parts that are records. `held` is the replica as it stands. */
const READERS: { [Part in keyof KeptParts]?: (part: Loose, held: KeptParts) => unknown } = {
  // An empty or unreadable ownerId becomes null, which playedId returns when nobody is played.
  session: (session) => ({
    ...session,
    ownerId: text(session.ownerId) || null,
    saveId: text(session.saveId),
    ownerName: text(session.ownerName),
    place: text(session.place),
    clock: record(session.clock),
    contacts: records(session.contacts),
    known: each(session.known, asItIs),
    firstNames: record(session.firstNames),
    incoming: isRecord(session.incoming) ? session.incoming : null,
    cleared: list(session.cleared).map(text),
  }),
  cfg: readSettings,
  threads: (threads) => each(threads, readThread),
  talk: (talk) => ({ ...talk, chats: records(talk.chats), history: withWords(talk.history, 'content') }),
  // Lengths that were not told are taken from the replica. The part replaces the old one whole, so
  // they would otherwise be lost.
  memory: (memory, held) => ({
    people: each(memory.people, readPerson),
    profiles: each(memory.profiles, asItIs),
    savedContacts: list(memory.savedContacts).map(text),
    lengths: isRecord(memory.lengths) ? memory.lengths : held.memory.lengths,
    cost: record(memory.cost),
  }),
  feelings: asItIs,
  gameMem: asItIs,
  people: ({ young, gone }) => ({ young: record(young), gone: record(gone) }),
  traits: asItIs,
  looks: asItIs,
  voice: asItIs,
  caps: asItIs,
};

/** The parts of a snapshot that the replica keeps. They share their insides with it. */
export function readParts(snapshot: Loose, held: KeptParts): Partial<KeptParts> {
  const parts: Loose = {};
  for (const [name, read] of Object.entries(READERS)) {
    const part = snapshot[name];
    // A part that is absent or no record gets no key at all, so Object.assign in applySnapshot
    // leaves the replica's own part standing. An empty record does replace it.
    if (isRecord(part)) parts[name] = read(part, held);
  }
  // Calls are a list, which the record check above would turn away. An empty list still counts and
  // clears the old calls.
  if (Array.isArray(snapshot.calls)) parts.calls = records(snapshot.calls);
  // False is news too, so only undefined means that nothing was told.
  if (snapshot.aiReady !== undefined) parts.aiReady = Boolean(snapshot.aiReady);
  return parts;
}

/** What is acted on, and not kept. */
export function readNews({ portraitsAt, photos, keyTag, status }: Loose): Omit<Snapshot, keyof KeptParts> {
  // An undefined keyTag tells applySnapshot that there is no new key, while an empty string passes
  // as a tag. Status is always a record with a keyBanner list, even when the snapshot has none.
  return {
    portraitsAt: Number(portraitsAt) || undefined,
    photos: isRecord(photos) ? (photos as Snapshot['photos']) : undefined,
    keyTag: typeof keyTag === 'string' ? keyTag : undefined,
    status: { ...record(status), keyBanner: records(record(status).keyBanner) } as Snapshot['status'],
  };
}
