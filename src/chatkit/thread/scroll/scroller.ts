import { menuIsOpen } from '../menu/menu-slot';
import {
  type Anchor,
  AT_BOTTOM_PX,
  anchorOf,
  bottomOf,
  driftOf,
  fromBottom,
  idOf,
  onEndCovered,
  textById,
  textsIn,
  topInChat,
} from './chat-box';
import { type Glide, glider } from './glide';
import { menuSpace } from './menu-space';
import { pinner } from './pin';
import { scrollCues } from './scroll-cues';

/** An opened chat starts this many screens above its end and glides down. */
const OPENING_SCREENS = 0.9;
const PIN_ANYWAY_MS = 1000;
const ROOM_OVER_UNSEEN = 16;
const ROOM_OVER_TARGET = 40;
const FLASH_MS = 1300;
const HIDDEN_POLL_MS = 200;
const HIDDEN_POLLS = 150;
const LAID_OUT_MS = 80;

export interface ScrollSnapshot {
  atBottom: boolean;
  top: number;
  glide: Glide | null;
  /** Keeps the place when texts come or go above it. */
  anchor?: Anchor;
}

export interface Scroller {
  /** Before a redraw. */
  before(): ScrollSnapshot;
  /** After it, with the other side's new texts. `force` goes to the bottom from anywhere; `instant` opens there. */
  after(
    snapshot?: ScrollSnapshot | null,
    arrived?: readonly string[],
    force?: boolean,
    instant?: boolean,
  ): void;
  /** Glides to a text and pulses it; false when it is not in the chat. */
  scrollTo(id: string): boolean;
  /** The same, except that the newest text means the bottom. */
  scrollToMsg(id?: string | null): boolean;
  focus(target: HTMLElement | null, above: number, below: number, done: () => void): void;
  unfocus(): void;
  update(): void;
  /** Makes the jumps that had to wait while the chat was hidden. */
  settle(): void;
}

const scrollers: Scroller[] = [];

function flash(text: HTMLElement | undefined): void {
  if (!text) return;
  text.classList.remove('flash');
  // Forcing a layout here restarts the pulse animation.
  void text.offsetWidth;
  text.classList.add('flash');
  setTimeout(() => text.classList.remove('flash'), FLASH_MS);
}

/** Makes `box` scroll like a phone's chat. `wrap` is its positioned parent. */
export function scroller(box: HTMLElement, wrap: HTMLElement): Scroller {
  /** What was asked for while the box was hidden. */
  const waiting = { bottom: false, target: null as string | null, polling: false };
  const glide = glider(box, update);
  const pin = pinner(box, update);
  const cues = scrollCues(box, wrap, goToUnseen);
  const space = menuSpace(box, slideForMenu);
  let menuSlide: Glide | null = null;

  const hidden = () => box.clientHeight === 0;
  const headingDown = () => glide.current()?.toBottom === true;

  function update(): void {
    cues.draw(headingDown());
  }

  function waitUntilShown(jump: Partial<typeof waiting>): void {
    const polling = waiting.polling;
    Object.assign(waiting, jump, { polling: true });
    if (!polling) setTimeout(poll, HIDDEN_POLL_MS, HIDDEN_POLLS - 1);
  }

  function poll(pollsLeft: number): void {
    settle();
    waiting.polling = pollsLeft > 0 && (waiting.bottom || waiting.target !== null);
    if (waiting.polling) setTimeout(poll, HIDDEN_POLL_MS, pollsLeft - 1);
  }

  function settle(): void {
    const { bottom, target } = waiting;
    if ((!bottom && target === null) || hidden()) return;
    waiting.target = null;
    if (bottom) toBottom(true);
    if (target !== null) setTimeout(scrollTo, LAID_OUT_MS, target);
  }

  function glideTo(top: number | null, done?: () => void): void {
    if (!hidden()) glide.to(top, done);
    else if (top === null) waitUntilShown({ bottom: true });
  }

  function slideForMenu(top: number, done?: () => void): void {
    pin.letGo();
    glideTo(top, done);
    menuSlide = glide.current();
  }

  const slidingForMenu = () => menuSlide !== null && glide.current() === menuSlide;

  /** The player scrolls. A menu whose chat was still sliding does not come, so its space goes again. */
  function stopGlide(): void {
    const unwanted = slidingForMenu();
    glide.stop();
    if (unwanted) space.unfocus();
  }

  function openAtBottom(): void {
    box.scrollTop = Math.max(0, bottomOf(box) - OPENING_SCREENS * box.clientHeight);
    glide.to(null, pin.hold);
    const untouched = pin.letGo();
    setTimeout(() => untouched() && pin.hold(), PIN_ANYWAY_MS);
  }

  function toBottom(opening: boolean): void {
    if (hidden()) {
      waitUntilShown({ bottom: true });
      return;
    }
    waiting.bottom = false;
    if (opening) openAtBottom();
    else if (!headingDown()) glide.to(null);
  }

  function goToUnseen(id?: string): void {
    const text = id ? textById(box, id) : undefined;
    glideTo(text ? topInChat(box, text) - ROOM_OVER_UNSEEN : null);
  }

  function scrollTo(id: string): boolean {
    const text = textById(box, id);
    if (!text) return false;
    pin.letGo();
    if (hidden()) waitUntilShown({ target: id });
    else glide.to(topInChat(box, text) - ROOM_OVER_TARGET, () => flash(textById(box, id)));
    return true;
  }

  function scrollToMsg(id?: string | null): boolean {
    if (!id) return false;
    if (id !== idOf(textsIn(box).pop())) return scrollTo(id);
    toBottom(true);
    return true;
  }

  function before(): ScrollSnapshot {
    const atBottom = waiting.bottom || headingDown() || fromBottom(box) < AT_BOTTOM_PX;
    const snapshot = { atBottom, top: box.scrollTop, glide: glide.current() };
    return atBottom ? snapshot : { ...snapshot, anchor: anchorOf(box) };
  }

  function restore(snapshot: ScrollSnapshot): void {
    const top = snapshot.top + driftOf(box, snapshot.anchor);
    // Writing the same position would stop a fling of the player's finger.
    if (box.scrollTop !== top) box.scrollTop = top;
    if (snapshot.glide) glide.resume(snapshot.glide);
  }

  const after: Scroller['after'] = (snapshot, arrived = [], force = false, instant = false) => {
    // A redraw for a receipt or a typing dot must not cancel the slide that opens a menu.
    const heldByMenu = menuIsOpen() || (!force && slidingForMenu());
    if (!heldByMenu) space.removeSpacer();
    if (snapshot && !force && (heldByMenu || !snapshot.atBottom)) {
      restore(snapshot);
      cues.count(arrived);
    } else {
      if (snapshot && !instant) restore(snapshot);
      toBottom(instant || !snapshot);
      cues.clear();
    }
    update();
  };

  onEndCovered(box, () => {
    if (!glide.current() && !menuIsOpen()) box.scrollTop = bottomOf(box);
  });
  box.addEventListener('scroll', update);
  for (const type of ['wheel', 'touchmove']) box.addEventListener(type, stopGlide, { passive: true });
  box.addEventListener('mousedown', ({ target }) => target === box && stopGlide());
  for (const type of ['wheel', 'mousedown', 'touchstart'])
    box.addEventListener(type, pin.letGo, { passive: true });

  const handle = {
    before,
    after,
    scrollTo,
    scrollToMsg,
    focus: space.focus,
    unfocus: space.unfocus,
    update,
    settle,
  };
  scrollers.push(handle);
  return handle;
}

/** After a screen has come into view. */
export function settleAll(): void {
  for (const each of scrollers) each.settle();
}
