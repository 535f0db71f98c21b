import type { TalkMessage } from '../../core/records/talk';
import { UNNAMED, unknownTime } from '../../core/session';
import type { KeptParts } from '../link/protocol/snapshot';

export const emptyReplica = (): KeptParts => ({
  session: { ownerId: null, saveId: '', ownerName: UNNAMED, clock: unknownTime(), contacts: [], known: {} },
  cfg: {},
  threads: {},
  talk: { chats: [], unread: false, historyLength: 0 },
  memory: {
    people: {},
    profiles: {},
    savedContacts: [],
    lengths: { short: 8, normal: 16, long: 32 },
    cost: {},
  },
  feelings: {},
  gameMem: {},
  people: { young: {}, gone: {} },
  traits: {},
  looks: {},
  calls: [],
  voice: {},
  caps: {},
  // An older game doesn't say.
  aiReady: true,
});

/**
 * The phone's copy of the game. A snapshot replaces its parts whole, so never keep one. A change made on the
 * phone goes into it at once, and lasts until the game's next snapshot says what is true.
 */
export const replica = emptyReplica();

/** The Zoi that the game plays. Under the swap lock the screens still show the one before. */
export const playedId = (): string | null => replica.session.ownerId ?? null;

export function talkHistory(): TalkMessage[] {
  replica.talk.history ??= [];
  return replica.talk.history;
}

/** For whatever must not change along with the record it came from. */
export const copyOf = <T>(value: T): T => (value === undefined ? value : JSON.parse(JSON.stringify(value)));
