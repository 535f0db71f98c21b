export type Rect = [x: number, y: number, w: number, h: number];

export const SCREEN = { width: 1920, height: 1080 };
/** All measures are screen pixels, with the phone at rest. */
export const PHONE_AREA: Rect = [1464, 158, 352, 760];
export const CLOSE_BUTTON: Rect = [1786, 150, 40, 40];

const SLIDE_IN_MS = 300;
const SLIDE_AWAY_MS = 400;
/** Far enough to take the phone's rim and shadow off the screen too. */
const TRAVEL = SCREEN.width - PHONE_AREA[0] + 40;

const ROW_Y = { first: 428, second: 528, dock: 838 };
const cell = (row: keyof typeof ROW_Y, column: number): Rect => [1492 + 80 * column, ROW_Y[row], 56, 56];

/** The game's own apps on the home screen. */
export const PHONE_APPS = {
  Weather: cell('first', 0),
  Calendar: cell('first', 1),
  Map: cell('first', 2),
  Career: cell('first', 3),
  Family: cell('second', 0),
  Friends: cell('second', 1),
  News: cell('second', 2),
  Phone: cell('dock', 0),
  Mail: cell('dock', 1),
  Music: cell('dock', 2),
  Camera: cell('dock', 3),
};
export type PhoneApp = keyof typeof PHONE_APPS;

/** The first free cell, where the mod's icon goes. */
export const FREE_SLOT = cell('second', 3);

/** The game's own smartphone. Its place follows from the time, so a read in mid-slide finds it in mid-slide. */
export interface Smartphone {
  /** Out, or on its way out. */
  out: boolean;
  /** The app that shows in place of the home screen. */
  app: PhoneApp | null;
  slide: { from: number; startedAt: number };
}

export const newSmartphone = (): Smartphone => ({
  out: false,
  app: null,
  slide: { from: TRAVEL, startedAt: Number.NEGATIVE_INFINITY },
});

const progress = ({ out, slide }: Smartphone): number =>
  Math.min(1, (performance.now() - slide.startedAt) / (out ? SLIDE_IN_MS : SLIDE_AWAY_MS));

export const isSliding = (phone: Smartphone): boolean => progress(phone) < 1;

/** It stays in the game's window list until it has slid away. */
export const isOnScreen = (phone: Smartphone): boolean => phone.out || isSliding(phone);

/** How far to the right of its resting place the phone is now. */
export function offset(phone: Smartphone): number {
  const { from } = phone.slide;
  const eased = 1 - (1 - progress(phone)) ** 3;
  return Math.round(from + ((phone.out ? 0 : TRAVEL) - from) * eased);
}

export const placed = (phone: Smartphone, [x, y, w, h]: Rect): Rect => [x + offset(phone), y, w, h];

export function slidePhone(phone: Smartphone, out: boolean): void {
  if (phone.out === out) return;
  phone.slide = { from: offset(phone), startedAt: performance.now() };
  phone.out = out;
  if (out) phone.app = null;
}

/** Whether the mod's view holds its panel. */
export const panelShows = ([, , , h]: Rect): boolean => h >= PHONE_AREA[3];

/** The same at rest: during a slide its box reaches the screen's edge. */
export const panelStands = (rect: Rect): boolean => panelShows(rect) && rect[0] + rect[2] < SCREEN.width;
