/*
 * Describes the screen as a flat list of widgets, each with a path and a rectangle, and lets
 * callers search and click it. The list is built anew from the game's state at every question and
 * shared by finding, clicking and counting, so a widget that is not shown can be neither found nor
 * clicked. A click changes the state through CLICKS, and the next question sees the result. Toasts
 * and the clipboard go straight to the game object.
 */
import type { GameWindow } from '../../../src/core/commands/ui';
import { timeText } from '../../world/calendar';
import { now } from '../../world/world';
import { type Game, showToast } from '../game';
import { luaIcon } from '../lua-half';
import { blockingReport, WINDOWS } from '../screens';
import {
  CLOSE_BUTTON,
  FREE_SLOT,
  isOnScreen,
  PHONE_APPS,
  placed,
  type Rect,
  SCREEN,
  slidePhone,
} from '../smartphone';
import { bare, type Commands, ok, refused } from './answers';

interface Widget {
  /** Its path, which begins with its window's name. */
  ref: string;
  rect: Rect;
  text?: string;
}

const PHONE_WINDOW = 'Phone_1';
const CLOSE_REF = `${PHONE_WINDOW}/WBP_Mobile/WBP_Common_CloseButton/BW_Button`;
const HUD_PHONE_REF = 'Hud/WBP_HUD_Menu/BW_Button_SmartPhone';

/**
 * Keyed by full path. A widget without an entry, such as a home icon, can be found, but clicking
 * it is refused.
 */
const CLICKS: Record<string, (game: Game) => void> = {
  [CLOSE_REF]: ({ phone }) => slidePhone(phone, false),
  [HUD_PHONE_REF]: ({ phone }) => slidePhone(phone, !phone.out),
};

function homeIcons(game: Game): Widget[] {
  const apps = Object.entries(PHONE_APPS);
  if (luaIcon(game).shown) apps.push(['SocialEvent', FREE_SLOT]);
  return apps.flatMap(([app, rect]) => {
    const ref = `${PHONE_WINDOW}/WBP_Mobile/Home/BW_WBP_${app}`;
    return [
      { ref, rect },
      { ref: `${ref}/BW_Button`, rect },
    ];
  });
}

function phoneWidgets(game: Game): Widget[] {
  if (!isOnScreen(game.phone)) return [];
  const atRest: Widget[] = [
    { ref: CLOSE_REF, rect: CLOSE_BUTTON },
    { ref: `${PHONE_WINDOW}/WBP_Mobile/Time`, rect: [1492, 174, 70, 18], text: timeText(now(game.world)) },
    ...(game.phone.app ? [] : homeIcons(game)),
  ];
  // The rectangles above are those of the phone at rest; placed moves them to where the phone is
  // now, so they differ during a slide.
  return atRest.map((widget) => ({ ...widget, rect: placed(game.phone, widget.rect) }));
}

function hudWidgets({ windows }: Game): Widget[] {
  const widgets: Widget[] = [{ ref: HUD_PHONE_REF, rect: [1836, 996, 64, 64] }];
  if (windows.has('relationships'))
    widgets.push({ ref: 'Hud/WBP_HUD_RelationshipList', rect: [40, 300, 360, 480] });
  return widgets;
}

const widgets = (game: Game): Widget[] => [...phoneWidgets(game), ...hudWidgets(game)];

/** A window's counts change the moment it shows something else. */
const counts = ({ length }: Widget[]) => ({ nodes: 12 * length, interactive: length, scrollables: 1 });

function windows(game: Game): GameWindow[] {
  // The HUD button alone gives 12 nodes and 1 interactive; with the relationship list open it is
  // 24 and 2.
  const hud = { ui_type: 'Hud', window: 'Hud', layer: 'Game', z_order: 0, counts: counts(hudWidgets(game)) };
  const phone = { ...hud, ui_type: 'Smartphone', window: PHONE_WINDOW, z_order: 10 };
  const others = [...game.windows]
    .flatMap((name) => WINDOWS[name] ?? [])
    .map((window) => ({ ...window, window: `${window.ui_type}_1`, counts: counts([]) }));
  return [
    hud,
    ...(isOnScreen(game.phone) ? [{ ...phone, counts: counts(phoneWidgets(game)) }] : []),
    ...others,
  ];
}

export const UI_COMMANDS: Commands = {
  'ui.list_windows': (game) =>
    ok({
      screen: [SCREEN.width, SCREEN.height],
      dpi_scale: 1,
      blocking: blockingReport(game.screen),
      windows: windows(game),
    }),

  /** The report stands at the top and under `data`, for callers that unwrap and those that do not. */
  'ui.get_blocking': ({ screen }) =>
    bare({ success: true, data: blockingReport(screen), ...blockingReport(screen) }),

  'ui.find'(game, { name = '', text, window, limit = 50 }) {
    // The name is sought only in the last part of the path: BW_Button finds the close button and
    // also BW_Button_SmartPhone, but not an icon's outer widget. The slash added to the window
    // name keeps Phone_1 from matching a longer name.
    const matches = widgets(game).filter(
      (widget) =>
        widget.ref.slice(widget.ref.lastIndexOf('/')).includes(name) &&
        (!window || widget.ref.startsWith(`${window}/`)) &&
        (!text || widget.text?.includes(text)),
    );
    return ok({ matches: matches.slice(0, limit) });
  },

  'ui.click'(game, { ref }) {
    // The path must be on the current list as well as in CLICKS, so the close button is refused
    // once the phone is away.
    const click = widgets(game).some((widget) => widget.ref === ref) && CLICKS[ref];
    if (!click) return refused(`No such button: ${ref}`);
    click(game);
    game.signals.changed.emit();
    return ok();
  },

  'toast.show'(game, { message, lifetime = 4 }) {
    showToast(game, { message, lifetime });
    return ok();
  },

  'clipboard.copy'(game, { text }) {
    game.clipboard = String(text);
    game.signals.copied.emit(game.clipboard);
    return ok();
  },
};
