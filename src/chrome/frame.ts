import { port } from '../core/port';

/** Where a tapped notification leads. */
export interface Target {
  app: 'talk' | 'dms' | 'backup' | 'hub';
  /** The other Zoi of the chat. */
  id?: string;
  /** Whose phone the text arrived on. */
  zoi?: string | null;
  /** The message to scroll to. */
  msg?: string;
}

/** What holds the panel: the game's own phone, or the phone app's window. */
export const frame = port('the frame', 'both', {
  /** Places the panel and the banner anew. */
  layout(): void {},
  /** Back, when there is no screen left to go back to. */
  backOut(): void {},
  /** Opens the app at a notification's target, from wherever the panel is. */
  openFrom(_target?: Target | null): void {},
});
