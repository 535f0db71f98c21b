import { fresh } from '../../core/async';
import { log } from '../../core/log';
import { view } from '../../core/view';
import { focusBox, holdsFocus, isChatBox, isHiddenBox } from './boxes';
import { freshOn, handKeyboardTo, inGameView, KB_SETTLE } from './link';

const CHECKS_AFTER_SEND_MS = [150, 700];

/** The composer that keeps the focus through redraws, until the player turns to something else. */
const chat = { box: null as HTMLElement | null, seq: 0 };

export const keptBox = (): HTMLElement | null => chat.box;

/** Says later whether the same composer has been kept all along. */
export const sameChatFocus = (): (() => boolean) => fresh(() => [chat.seq]);

export function endChatFocus(): void {
  chat.box = null;
  chat.seq++;
}

/** False for a box that is not a composer on show. */
export function keepChatBox(box: HTMLElement): boolean {
  if (!isChatBox(box) || !view.panelOpen || isHiddenBox(box)) return false;
  if (chat.box !== box) chat.seq++;
  chat.box = box;
  return true;
}

function checkFocusTook(box: HTMLElement): void {
  if (!document.hasFocus() || !holdsFocus(box) || freshOn()) return;
  log.info(
    'kb',
    'a box focused by the app has no fresh "on" from the game: told "off" and focused once more',
  );
  focusField(box, true);
}

/** The app focuses a box by itself. `again` marks the one retry; `renew` distrusts a keyboard that looks fine. */
export function focusField(box: HTMLElement, again = false, renew = false): void {
  if (document.hasFocus()) keepChatBox(box);
  if (!inGameView()) {
    if (!holdsFocus(box)) focusBox(box);
    return;
  }
  if (holdsFocus(box) && freshOn() && !renew) return;
  handKeyboardTo(box);
  if (!again) setTimeout(checkFocusTook, KB_SETTLE, box);
}

export const isNothing = (target: EventTarget | null): boolean => !target || target === document.body;

/** Takes the focus back for the kept composer, unless something else has been given it meanwhile. */
export function lookAtChatBox(afterMs: number): void {
  const { box } = chat;
  if (!box) return;
  const unchanged = sameChatFocus();
  setTimeout(() => {
    const free = holdsFocus(box) || isNothing(document.activeElement);
    if (unchanged() && free && view.panelOpen && !isHiddenBox(box) && document.hasFocus()) focusField(box);
  }, afterMs);
}

/** After a send, the composer keeps its keyboard. */
export function refocus(box: HTMLElement): void {
  if (!document.hasFocus() || !keepChatBox(box)) return;
  focusField(box);
  for (const ms of CHECKS_AFTER_SEND_MS) lookAtChatBox(ms);
}

export const chatDrawn = (): void => lookAtChatBox(0);
