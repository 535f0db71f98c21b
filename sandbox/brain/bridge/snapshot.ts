/*
 * Gathers all that the phone shows about the played Zoi into one record. Most of it is read on the
 * spot, but feelings, game memories, traits, looks and the place have to be awaited, so `lastRead`
 * hands out the latest finished read and starts a new one in the background when it is due. The
 * shared `reads` remembers which save and Zoi that read belongs to. A snapshot can thus lag behind
 * in these parts, and is empty in them just after a change of Zoi.
 */
import { keyTag } from '../../../src/ai/providers/cloud';
import type {
  KeptParts,
  MemoryPart,
  Snapshot,
  TalkPart,
} from '../../../src/companion/link/protocol/snapshot';
import { everyone } from '../../world/world';
import { historyOf } from '../calls/line';
import { memory } from '../memory';
import { entriesOf, PLAYER } from '../memory/store';
import { settings } from '../settings/record';
import { globals, town } from '../surroundings';
import { talkSummaries } from '../talk';
import { asMessage, playedId, talkOf } from '../talk/chats';
import { dotsOf } from '../talk/exchange';
import { triesOf } from '../talk/second-thoughts';
import { voiceBlock } from './ops/calls';
import { forPhone } from './plain';

const READ_EVERY_MS = 5000;

type Read = Pick<KeptParts, 'feelings' | 'gameMem' | 'traits' | 'looks'> & { place: string };

/**
 * Shared as the starting value; `reads.last` is replaced and never written into, so this stays
 * empty.
 */
const NOTHING_READ: Read = { feelings: {}, gameMem: {}, traits: {}, looks: {}, place: '' };

/** What has to be waited for is read now and then, so that a snapshot itself is made in one turn. */
const reads = { of: '', at: 0, last: NOTHING_READ };

/**
 * The parts are fetched one after another, and one that rejects loses the whole read. The parts
 * are keyed by Zoi id, and a missing host gives null or an empty value.
 */
async function readAgain(id: string): Promise<Read> {
  const { HalcyraHost: door, HalcyraPhone: phone } = globals;
  return {
    feelings: { [id]: (await door?.chat.feelingsData(id)) ?? null },
    gameMem: { [id]: (await door?.chat.gameMemories(id)) ?? null },
    traits: { [id]: (await door?.voice.traits(id)) ?? null },
    looks: { [id]: (await door?.looks.parts(id, phone?.ownerName() ?? '')) ?? {} },
    place: (await phone?.whereAmI?.()) ?? '',
  };
}

function lastRead(owner: string): Read {
  // Ids repeat across saves, so the load number is part of the key. A new key drops the old Zoi's
  // data at once, and `at: 0` makes the next check start a read immediately.
  const of = `${globals.wf?.loadSeq?.()} ${owner}`;
  if (of !== reads.of) Object.assign(reads, { of, at: 0, last: NOTHING_READ });
  if (Date.now() - reads.at >= READ_EVERY_MS) {
    // Set before the read is done, so that snapshots made meanwhile do not start another. A failed
    // read is therefore tried again only after 5 seconds.
    reads.at = Date.now();
    // An answer that arrives after the Zoi or the save has changed is thrown away. On failure the
    // last good read stays.
    readAgain(owner).then(
      (last) => of === reads.of && Object.assign(reads, { last }),
      () => {},
    );
  }
  return reads.last;
}

export const talkIsTyping = (): boolean => dotsOf(playedId()) === 'on';

/**
 * Without a talk the history is empty, `unread` is false and `reroll` is undefined.
 */
function talkPart(owner: string): TalkPart {
  const talk = talkOf(owner);
  const history = talk?.msgs.map(asMessage) ?? [];
  return {
    chats: talkSummaries(),
    unread: Boolean(talk?.unread),
    historyLength: history.length,
    history,
    typing: talkIsTyping(),
    reroll: talk && triesOf(talk),
  };
}

function memoryPart(owner: string, chatKeys: string[]): MemoryPart {
  const people = Object.entries(entriesOf(owner)).map(([about, entry]) => {
    // The defaults fill in only what is undefined, so the phone finds each field present.
    const { nickname = '', opinion = null, notes = '', savedBy = '', memory: mem = null } = entry;
    return [about, { nickname, opinion, notes, savedBy, mem }];
  });
  // Profiles cover everyone in town, while `people` holds just those the owner has an entry about.
  const cards = everyone(town()).map(({ id }) => [id, memory.profile(String(id))]);
  return {
    people: Object.fromEntries(people),
    profiles: Object.fromEntries(cards),
    savedContacts: memory.savedContacts(owner),
    lengths: memory.LENGTHS,
    cost: Object.fromEntries([PLAYER, ...chatKeys].map((key) => [key, memory.cost(key)])),
  };
}

/** It holds live records: write it out at once. */
export function snapshot(): Snapshot {
  const { HalcyraPhone: phone, HalcyraCalendar, HalcyraNews } = globals;
  const told = phone?.phoneSnapshot?.();
  const owner = playedId();
  // `place` is taken out because it belongs inside `session`; the other reads lie at the top
  // level. Parts named further down replace those of the same name in `told`.
  const { place, ...read } = lastRead(owner);
  return {
    ...told,
    ...read,
    session: { ...told?.session, place },
    cfg: forPhone(settings.getCfg()),
    talk: talkPart(owner),
    memory: memoryPart(owner, Object.keys(told?.threads ?? {})),
    calls: historyOf(owner),
    voice: voiceBlock(owner),
    caps: {
      calendar: Boolean(HalcyraCalendar),
      knows: Boolean(HalcyraNews?.knownBy),
      memAnyZoi: true,
    },
    aiReady: phone?.aiReady(),
    portraitsAt: phone?.portraitStamp?.(),
    photos: phone?.photoVersions?.(),
    keyTag: keyTag(settings.getCfg().cloud?.key),
    status: phone?.serviceStatus?.() as Snapshot['status'],
  };
}
