import { moment } from '../../core/lifecycle';
import type { KeptParts, Snapshot } from '../link/protocol/snapshot';

export interface Applying {
  /** As far as it could be read. */
  snapshot: Snapshot;
  /** It is the phone's own cached copy, and says nothing of what the game holds. */
  cached: boolean;
  /** The replica's parts as they were. */
  before: KeptParts;
  /** It is of another save than the last one told: the same ids are other people. */
  otherSave: boolean;
  /** The service key's fingerprint, when it differs from the last one seen. */
  newKeyTag?: string;
  /** Set by "tell the screens": nothing moved but the clock. */
  quiet?: boolean;
}

/** A snapshot has come, and its parts stand in the replica. Each module registers its own step. */
export const snapshotTaken = moment<Applying>(
  'a snapshot',
  'replica',
  'phone',
)([
  'lay the pending settings over',
  'age the outbox',
  'put back the waiting edits',
  'drop the old read marks',
  'arm the game routes',
  'check the portraits',
  'redraw the call history',
  'draw the too-young cover',
  'ring',
  // Before the phone's own texts are put back, which are nobody's news.
  'look for new texts',
  'keep the new chats',
  'put back the waiting texts',
  'sync the service key',
  'follow the provider in use',
  'draw the service banners',
  'open the thoughts again',
  'follow the theme',
  'tell the screens',
  'check Talk',
  'write the cached copy',
  'try what waits',
]);

/** The game has answered a hello, and its snapshot is applied: what the phone had for it meanwhile goes out. */
export const greeted = moment(
  'a hello',
  'replica',
  'phone',
)([
  'resend the pending settings',
  'resend the photos',
  'end the calls',
  'flush the outbox',
  'read the holidays',
]);
