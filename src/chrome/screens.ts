export type ScreenName =
  | 'hub'
  | 'halcyra'
  | 'list'
  | 'contacts'
  | 'thread'
  | 'people'
  | 'profile'
  | 'memperson'
  | 'bondcustom'
  | 'settings'
  | 'ai'
  | 'provider'
  | 'voiceprov'
  | 'convo'
  | 'autonomy'
  | 'memory'
  | 'appearance'
  | 'cleardms'
  | 'backup'
  | 'forget'
  | 'status'
  | 'trouble'
  | 'credits'
  | 'dev'
  | 'gamelink'
  | 'phoneapp'
  | 'call'
  | 'call-log'
  | 'call-voice'
  | 'call-mix'
  | 'call-pick'
  | 'link'
  | 'patreon'
  | 'mydata';

/** A screen is the page section `scr-<name>`. It declares itself here; navigation knows no feature. */
export interface Screen {
  name: ScreenName;
  /** How far from the hub it lies: 0 the hub, 2 opened from Settings. 1 when not given. */
  depth?: 0 | 1 | 2;
  /** What the player must have set up before it opens. */
  needs?: readonly ('profile' | 'ai')[];
  /** It is about to give way to another screen. */
  onLeave?(to: ScreenName): void;
  /** The same, after the dialogs have closed: one that it opens here stays up. */
  onLeft?(to: ScreenName): void;
  /** It is about to take another screen's place. */
  onEnter?(from: ScreenName): void;
  /** Each time it is shown, before `redraw`. */
  onShow?(from: ScreenName): void;
  /** After `onShow`, once no box of another screen holds the keyboard: the moment to open a sheet. */
  onShown?(): void;
  /** Draws it from the shared state, after any change. */
  redraw?(): void;
}

export interface Route {
  screen: ScreenName;
  /** The screens that Back returns to, the most recent last. */
  stack: ScreenName[];
  /** The other Zoi of the open conversation. */
  openId: string | null;
  /** Whose card the profile screen shows: a Zoi's id, or "player". */
  profileId: string | null;
  /** Cards that were left for another card. */
  profileTrail: string[];
}

/** Where the player is. `screen` changes only through chrome/nav. */
export const route: Route = { screen: 'hub', stack: [], openId: null, profileId: null, profileTrail: [] };

export const screens = new Map<ScreenName, Screen>();

export function defineScreen(screen: Screen): void {
  screens.set(screen.name, screen);
}

export const sectionOf = (name: ScreenName): HTMLElement | null => document.getElementById(`scr-${name}`);

export const depthOf = (name: ScreenName): number => screens.get(name)?.depth ?? 1;

/** The one redraw: every change that a screen may show ends with it. */
export function render(): void {
  screens.get(route.screen)?.redraw?.();
}
