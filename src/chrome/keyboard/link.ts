/**
 * The game hooks up text input only on an "on" that follows an "off". After two "on" in a row keys still
 * reach a box, but no letter lands. This is the one place that talks to the game about its keyboard.
 */
import { host, type ViewEngine } from '../../core/host-env';
import { log } from '../../core/log';
import { attempt, focusBox, focusedBox, holdsFocus, isHiddenBox } from './boxes';

const REQUEST = '_uimod_request';
const KEYBOARD_EVENT = 'ui.set_keyboard_focus';
const SAYS_ON = /focused[\\"]*\s*:\s*true/;
const VIEW_FOCUS = [/"type"\s*:\s*"view"/, /"action"\s*:\s*"focus"/];

/** How long after a focus change the game has had its say. */
export const KB_SETTLE = 150;

/** What the game was last told, by us or by its own focus script. "on twice" gives no text input. */
let told: 'nothing' | 'off' | 'on' | 'on twice' = 'nothing';

export const inGameView = (): boolean => host.engine !== undefined;
export const kbSeen = (): boolean => told !== 'nothing';
export const kbOn = (): boolean => told === 'on' || told === 'on twice';
export const freshOn = (): boolean => told === 'on';

export function sendKb(on: boolean): void {
  const params = JSON.stringify({ focused: on });
  const message = JSON.stringify({ type: 'event', event: KEYBOARD_EVENT, params, promiseId: 0 });
  attempt(() => Promise.resolve(host.engine?.call(REQUEST, message)).catch(() => {}));
}

/** "Off", then "on": from us when the box has the focus already, else from the game when the focus lands. */
export function handKeyboardTo(box: HTMLElement): void {
  sendKb(false);
  if (holdsFocus(box)) sendKb(true);
  else focusBox(box);
}

/** A fresh keyboard for the focused box, which keeps its caret and selection. False when none was needed. */
export function renewQuietly(box: HTMLElement): boolean {
  const live = inGameView() && holdsFocus(box) && !isHiddenBox(box);
  if (live) handKeyboardTo(box);
  return live;
}

export function renew(box: HTMLElement, cause: string): void {
  if (renewQuietly(box)) log.info('kb', `keyboard renewed for a box: ${cause}`);
}

/** The mod host asks for the view's focus at the first click after the pointer came back, which unhooks a box. */
function afterViewFocus(): void {
  const box = focusedBox();
  if (box && document.hasFocus()) renew(box, 'after the view focus request');
}

function overhear(request: string): void {
  if (request.includes(KEYBOARD_EVENT)) {
    if (!SAYS_ON.test(request)) told = 'off';
    else told = kbOn() ? 'on twice' : 'on';
  } else if (VIEW_FOCUS.every((part) => part.test(request))) setTimeout(afterViewFocus, KB_SETTLE);
}

/** The engine outlives the app: it is wrapped once, and tells whichever start came last. */
type WatchedEngine = ViewEngine & { __hcKbListener?: (request: string) => void };

export function watchKeyboard(): void {
  const engine: WatchedEngine | undefined = host.engine;
  if (!engine) return;
  engine.__hcKbListener = overhear;
  if (!engine.__hcKb) {
    engine.__hcKb = true;
    const call = engine.call.bind(engine);
    engine.call = (name, ...args) => {
      if (name === REQUEST && typeof args[0] === 'string') engine.__hcKbListener?.(args[0]);
      return call(name, ...args);
    };
  }
  sendKb(false);
}
