import { port } from '../../core/port';
import type { ScreenName } from '../screens';

export const setUpChecks = port('the set-up checks', 'both', {
  /** Whether the screen needs something that is not set up. */
  lacksAny: (_name: ScreenName): boolean => false,
  // Each of these says whether it refused the screen, and has then told the player why.
  profileBlocks: (_name: ScreenName): boolean => false,
  aiBlocks: (_name: ScreenName): boolean => false,
});

export const editableRows = port('editable rows', 'both', {
  /** Saves every row that is still being edited inside the element. */
  commitEdits(_scope: HTMLElement): void {},
});

export const serviceKey = port('the service key', 'game', {
  /** The light check of the key, for the screens that are about to use it. */
  keyWatch(_opening: ScreenName): void {},
});
