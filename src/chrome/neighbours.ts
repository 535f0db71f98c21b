import { port } from '../core/port';
import type { ScreenName } from './screens';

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

interface Neighbours {
  // The game's phone
  layout(): void;
  returnToPhone(): void;
  pressCorner(): void;
  openFrom(target: Target): void;
  goTo(target: Target, animate: boolean): void;

  // People and messages
  openProfile(id: string): void;
  portraitSources(id: string): string[];
  showPic(image: HTMLImageElement, address: string): void;
  readableEvent(id: string): string;

  // Settings and the account
  /** Saves every row that is still being edited inside the element. */
  commitEdits(scope: HTMLElement): void;
  /** Sizes the growing fields inside the element. */
  fitAll(scope: HTMLElement): void;
  /** True when unsaved changes made it ask first; it calls `go` if the player leaves all the same. */
  leaveAsk(go: () => void): boolean;
  /** The light check of the service key, for the screens that are about to use it. */
  keyWatch(opening: ScreenName): void;
  useProvider(which: 'own' | 'cloud'): void;

  // The phone app
  /** The game's word on whether it has an AI; the phone never holds the keys. */
  replicaAiReady(): boolean | undefined;
  gameOnline(): boolean;
  /** A call is ringing, connecting or live. */
  inCall(): boolean;
  /** Shows one side of the provider page without switching to it; false without that page. */
  previewProvider(mode: string): boolean;
  /** Paints the strips behind the system bars; no colours gives them back. */
  setBackdrop(paint: { colors: readonly string[]; ms: number }): Promise<unknown>;
  /** The screen's height, and how far below its top edge the page starts. */
  getInsets(): Promise<{ top: number; full: number } | null>;
}

const nothing = (): void => {};

/** Everything that the panel needs from the features above it, each of which joins its own members. */
export const neighbours = port<Neighbours>({
  layout: nothing,
  returnToPhone: nothing,
  pressCorner: nothing,
  openFrom: nothing,
  goTo: nothing,

  openProfile: nothing,
  portraitSources: () => [],
  showPic: nothing,
  readableEvent: (id) => id,

  commitEdits: nothing,
  fitAll: nothing,
  leaveAsk: () => false,
  keyWatch: nothing,
  useProvider: nothing,

  replicaAiReady: () => undefined,
  gameOnline: () => true,
  inCall: () => false,
  previewProvider: () => false,
  setBackdrop: () => Promise.resolve(),
  getInsets: () => Promise.resolve(null),
});
