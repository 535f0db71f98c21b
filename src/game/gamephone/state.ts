import { view } from '../../core/view';
import type { Point, Rect } from './rect';

/** The game window that every fixed length is given for. */
export const BASE_WIDTH = 1920;

/** What is known of the game's own phone. Times are 0 until the thing has happened. */
export interface GamePhone {
  /** Its window is in the window list. */
  open: boolean;
  /** Its icon grid shows and nothing covers it. */
  home: boolean;
  /** It has stopped moving. */
  steady: boolean;
  /** The window's instance name, which commands aimed at the phone use. */
  win: string | null;
  /** The game window's width. */
  sw: number;
  /** View pixels per screen pixel. */
  scale: number;
  /** The top-left corner of the app's icon. */
  slot: Point | null;
  /** The side of an icon. */
  size: number;
  /** The whole phone, status bar included: where the panel goes. */
  rect: Rect | null;
  /** Its round close button: where the panel's back button goes. */
  xRect: Rect | null;
  /** The game's own icon slot, when the Lua half has made it the app's icon. */
  native: Rect | null;
  /** `rect` at the previous measurement. */
  seen: Rect | null;
  firstOpenedAt: number;
  openedAt: number;
  homeAt: number;
  cheatAt: number;
  coveredAt: number;
  coveredBy: string;
}

export const game: GamePhone = {
  open: false,
  home: false,
  steady: false,
  win: null,
  sw: BASE_WIDTH,
  scale: 1,
  slot: null,
  size: 56,
  rect: null,
  xRect: null,
  native: null,
  seen: null,
  firstOpenedAt: 0,
  openedAt: 0,
  homeAt: 0,
  cheatAt: 0,
  coveredAt: 0,
  coveredBy: '',
};

/** The open panel takes the place of the game's phone, which is put away under it. */
export interface Alone {
  /**
   * null: the panel, if open, stands over the game's phone. "closing": the phone's close button was pressed.
   * "alone": the phone has gone. "leaving": the panel slides away, and the phone may be coming back.
   */
  state: 'closing' | 'alone' | 'leaving' | null;
  /** Where the panel and its back button stay while `state` is set. */
  rect: Rect | null;
  xRect: Rect | null;
  sliding: boolean;
  /** The first close press, the last one, and how many there were. */
  since: number;
  pressAt: number;
  presses: number;
}

export const alone: Alone = {
  state: null,
  rect: null,
  xRect: null,
  sliding: false,
  since: 0,
  pressAt: 0,
  presses: 0,
};

/** A press on the icon that waits for the phone to settle. */
export interface WaitingTap {
  at: number;
  /** The Lua half counted it, so it is known to have hit the icon. */
  counted: boolean;
}

export const taps = { pending: null as WaitingTap | null };

/** The last measurement of the phone's buttons. */
export const measured = {
  /** 0 forces a new one. */
  at: 0,
  /** The window's signature then, and the same again only when the home screen was found. */
  lastSig: null as string | null,
  homeSig: null as string | null,
};

/** The icon grid is out of sight: whatever shows next is measured afresh. */
export function leaveHome(): void {
  game.home = false;
  measured.homeSig = null;
  measured.lastSig = null;
}

/** The phone is where the panel can open over it. */
export const settled = (): boolean => game.steady && game.rect !== null;

export function panelRect(): Rect | null {
  if (alone.state) return alone.rect;
  return game.open ? game.rect : null;
}

export const panelX = (): Rect | null => (alone.state ? alone.xRect : game.xRect);

/** Everything that the rules of a look and of a press go by. */
export interface Tracking {
  game: Readonly<GamePhone>;
  alone: Readonly<Alone>;
  panelOpen: boolean;
  now: number;
}

export const tracking = (): Tracking => ({ game, alone, panelOpen: view.panelOpen, now: Date.now() });
