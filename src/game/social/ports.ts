import type { Conversation } from '../../core/conversation';
import { port } from '../../core/port';

export const blocking = port('blocking', 'game', {
  blockPair(_conv: Conversation, _by: string, _other: string, _why: string): void {},
  /** Texts sent into a Zoi's block may make it last a day longer. */
  extendBlockHold(_conv: Conversation, _blocker: string): void {},
  /** The blocker of this chat thinks it over; `now` skips the gap since they last did. */
  blockCheck(_conv: Conversation, _now: boolean): void {},
  /** The same for every blocked chat. */
  blockChecks(_background: boolean): void {},
});
