import { moment } from '../../core/lifecycle';

/**
 * The phone was unlinked, at whichever end, and may be in other hands: nothing of the game's stays on it. A lost
 * connection ends no link. What waits for the game stays as well, since it belongs to a save.
 */
export const linkEnded = moment(
  'the end of the link',
  'link',
  'phone',
)([
  // First, while what the player was editing can still be kept for its save.
  'return to the hub',
  'forget the service key',
  'drop the pictures',
  'forget the kept answers',
  'clear the notifications',
  'forget the pending settings',
  'empty the replica',
]);
