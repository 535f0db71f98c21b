import type { ScreenName } from '../../chrome/screens';
import type { tween } from '../../chrome/tween';
import type { HostName } from '../../core/wiring';

/** The maker's service, or the player's own provider. */
export type Side = 'cloud' | 'own';
/** A screen with that choice: the game's AI provider, the phone's, and the phone's voice provider. */
export type Group = 'ai' | 'pv' | 'vp';
export type Ending = 'done' | 'skipped';

/** All that the tour may see and do of the app. */
export interface TourEnv {
  /** The game unless said. */
  where?: HostName;
  tween: typeof tween;
  screen(): ScreenName;
  go(screen: ScreenName): void;
  /** Lets the keyboard go. */
  release?(): void;
  /** The panel is open, and nothing covers it. */
  ready?(): boolean;
  /** A call is ringing or under way. */
  busy?(): boolean;
  seen?(): boolean;
  markSeen?(): void;
  hasHistory?(): boolean;
  /** A Zoi is played. */
  hasZoi?(): boolean;
  /** After every end. A quiet one came by itself, because the player went elsewhere. */
  finish?(quiet: boolean): void;
  said?(how: Ending): void;
  /** Draws that side without switching to it; null draws the one in use again. */
  modeSet?(group: Group, side: Side | null): void;
  /** Timers in place of the page's own. */
  later?(work: () => void, ms: number): unknown;
  every?(work: () => void, ms: number): unknown;
  stopEvery?(timer: unknown): void;
}
