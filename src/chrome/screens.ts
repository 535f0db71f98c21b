import { QB } from '../core/build';
import { type Hosts, supply, want } from '../core/wiring';

/** Every screen, and the hosts that have it. */
const SCREENS = {
  hub: 'both',
  halcyra: 'both',
  list: 'both',
  contacts: 'both',
  thread: 'both',
  people: 'both',
  profile: 'both',
  memperson: 'both',
  bondcustom: 'both',
  settings: 'both',
  ai: 'game',
  provider: 'phone',
  voiceprov: 'phone',
  convo: 'both',
  autonomy: 'both',
  memory: 'both',
  appearance: 'both',
  cleardms: 'both',
  backup: 'both',
  forget: 'both',
  status: 'both',
  trouble: 'both',
  credits: 'both',
  dev: 'developer',
  gamelink: 'phone',
  phoneapp: 'game',
  call: 'phone',
  'call-log': 'phone',
  'call-voice': 'phone',
  'call-mix': 'phone',
  'call-pick': 'phone',
  link: 'both',
  patreon: 'both',
  mydata: 'both',
} satisfies Record<string, Hosts>;

export type ScreenName = keyof typeof SCREENS;

/** The qb edition has no membership. */
const NOT_IN_THIS_EDITION = QB ? ['link', 'patreon', 'mydata'] : [];

for (const [name, hosts] of Object.entries(SCREENS))
  if (!NOT_IN_THIS_EDITION.includes(name)) want(`screen: ${name}`, hosts);

/** A screen is the page section `scr-<name>`. It declares itself here; navigation knows no feature. */
export interface Screen {
  name: ScreenName;
  /** How far from the hub it lies: 0 the hub, 2 opened from Settings. 1 when not given. */
  depth?: 0 | 1 | 2;
  /** What the player must have set up before it opens. */
  needs?: readonly ('profile' | 'ai')[];
  /** True when unsaved changes made it ask first; it calls `go` if the player leaves all the same. */
  leaveAsk?(go: () => void): boolean;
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
  /** Whom the memory page is about: a Zoi's id, or "talk" for the player. */
  memAbout: string;
}

/** Where the player is. `screen` changes only through chrome/nav. */
export const route: Route = {
  screen: 'hub',
  stack: [],
  openId: null,
  profileId: null,
  profileTrail: [],
  memAbout: '',
};

export const screens = new Map<ScreenName, Screen>();

export function defineScreen(screen: Screen): void {
  supply(`screen: ${screen.name}`);
  screens.set(screen.name, screen);
}

export const sectionOf = (name: ScreenName): HTMLElement | null => document.getElementById(`scr-${name}`);

export const depthOf = (name: ScreenName): number => screens.get(name)?.depth ?? 1;

/** The screens that are being drawn, and those of them that were meanwhile to be drawn again. */
const [drawing, wished] = [new Set<ScreenName>(), new Set<ScreenName>()];

/** What a screen reads may ask for a drawing itself. That makes one more, in a later turn, which takes no such wish. */
function draw(again: boolean): void {
  const { screen } = route;
  if (drawing.has(screen)) return void wished.add(screen);
  drawing.add(screen);
  try {
    screens.get(screen)?.redraw?.();
  } finally {
    drawing.delete(screen);
    if (wished.delete(screen) && !again) setTimeout(draw, 0, true);
  }
}

/** The one redraw: every change that a screen may show ends with it. */
export const render = (): void => draw(false);
