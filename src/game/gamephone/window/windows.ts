import type { GameWindow, WindowReport } from '../../../core/commands/ui';

export type WindowList = WindowReport & { windows: GameWindow[] };

export const PHONE = 'Smartphone';
export const HUD = 'Hud';
/** A full-screen window that shows only its input row. */
export const CHEAT_BOX = 'UserCheat';

/** Overlays that never cover the phone. */
const PASSIVE = [
  HUD,
  CHEAT_BOX,
  'Tooltip',
  'CursorActorInfo',
  'SpeechBubble',
  'WaypointIndicator',
  'InteractionMarkerCanvas',
];
const TOASTY = /toast/i;

/** The windows that close the panel when they open over it, and what the log calls them. */
const CLOSE_FOR = new Map([['CatOperator', 'the Zoi card']]);

const NAMED_WINDOWS = 10;

export const windowOfType = (list: WindowList, type: string): GameWindow | undefined =>
  list.windows.find((entry) => entry.ui_type === type);

/** The game changes these counts the moment a window navigates. */
export const signature = ({ counts }: GameWindow): string =>
  [counts?.nodes, counts?.interactive, counts?.scrollables].join('/');

const isPassive = (entry: GameWindow): boolean => PASSIVE.includes(entry.ui_type ?? '');

const label = (entry: GameWindow): string =>
  `${entry.ui_type || '?'}/${entry.layer ?? ''}@${entry.z_order ?? 0}`;

const floats = ({ ui_type = '', layer = '' }: GameWindow): boolean =>
  layer === 'Cheatbox' || TOASTY.test(ui_type) || TOASTY.test(layer);

/** Game apps open as windows of their own, while the phone underneath goes on reporting its home screen. */
export const windowsAbove = (list: WindowList, phone: GameWindow): string[] =>
  list.windows
    .filter((entry) => !isPassive(entry) && !floats(entry) && (entry.z_order ?? 0) > (phone.z_order ?? 0))
    .map(label);

/** The cat's guide box lies over everything and lets every click through. */
export const guideBoxUp = ({ blocking }: WindowList): boolean =>
  (blocking?.cat_talk === true || blocking?.primary_kind === 'cat_talk') && blocking.primary_kind !== 'popup';

/** The names of what covers the phone. */
export function coverList(list: WindowList, phone: GameWindow): string[] {
  if (guideBoxUp(list)) return [];
  const above = windowsAbove(list, phone);
  return list.blocking?.primary_kind === 'popup' ? [...above, 'popup'] : above;
}

/** The listed windows that win over the panel: a key for each, and its name. */
export function winningWindows(list: WindowList): Map<string, string> {
  const found = new Map<string, string>();
  for (const { ui_type = '', window } of list.windows) {
    const name = CLOSE_FOR.get(ui_type);
    if (name) found.set(`${ui_type}|${window}`, name);
  }
  return found;
}

/** What else is on screen, for the log: names only, never what a window shows. */
export function onScreenLine(list: WindowList): string {
  const labels = list.windows
    .filter((entry) => !isPassive(entry) && entry.ui_type !== PHONE)
    .map(label)
    .sort();
  const more = labels.length - NAMED_WINDOWS;
  return labels.slice(0, NAMED_WINDOWS).join(', ') + (more > 0 ? ` (+${more} more)` : '');
}
