/** The lock screen and the start-up cover are both a sheet over the panel that is swiped up and away. */
import { $, setHidden } from '../../core/basics/dom';
import { REMOTE } from '../../core/host-env';
import { keepMoving, motion, thereAndBack } from '../tween';

export const LOCK_FADE_MS = 240;
const LOCK_UP_MS = 420;
const LEAST_UP_MS = 220;
const LOCK_BACK_MS = 260;

const OPENS_PAST = 0.25;
const FLICK = { px: 30, ms: 250 };
const TAP_PX = 6;
const DIM_AT_TOP = 0.3;
const HINT = { ms: 1800, px: 6 };

type Release = 'tap' | 'swipe' | 'short';

function readRelease(upPx: number, heightPx: number, heldMs: number): Release {
  if (upPx < TAP_PX) return 'tap';
  return upPx / heightPx > OPENS_PAST || (upPx > FLICK.px && heldMs < FLICK.ms) ? 'swipe' : 'short';
}

/** How long the rest of the way takes from that fraction of it. */
export const slideAwayMs = (from: number): number => Math.max(LEAST_UP_MS, LOCK_UP_MS * (1 - from));

interface Press {
  y: number;
  at: number;
  height: number;
  upPx: number;
  target: EventTarget | null;
}

interface Gestures {
  /** Whether this press may move the sheet. */
  mayDrag(press: Event): boolean;
  onTap(pressed: EventTarget | null): void;
  onSwipe(from: number): void;
}

type PointerAt = MouseEvent | TouchEvent;

const yOf = (event: PointerAt): number => ('touches' in event ? event.touches[0] : event)?.clientY ?? 0;

export function sheet(id: 'lock' | 'boot') {
  const moving = motion();
  let press: Press | null = null;

  /** On a phone it stays opaque, so that the screen behind shows only where the swipe has uncovered it. */
  function pose(up: number): void {
    $(id).style.transform = `translateY(${(-100 * up).toFixed(2)}%)`;
    $(id).style.opacity = String(REMOTE ? 1 : 1 - DIM_AT_TOP * up);
  }

  /** Drops the press and the motion, and leaves the sheet where it stands. */
  function halt(): void {
    press = null;
    moving.stop();
  }

  function listen({ mayDrag, onTap, onSwipe }: Gestures): void {
    function down(event: PointerAt): void {
      if (!mayDrag(event)) return;
      event.preventDefault();
      moving.stop();
      // As drawn, like the pointer's travel: the panel is scaled to the game's window.
      const height = $(id).getBoundingClientRect().height || 1;
      press = { y: yOf(event), at: Date.now(), height, upPx: 0, target: event.target };
    }
    function move(event: PointerAt): void {
      if (!press) return;
      press.upPx = Math.max(0, press.y - yOf(event));
      pose(press.upPx / press.height);
    }
    function up(): void {
      if (!press) return;
      const { upPx, height, at, target } = press;
      press = null;
      const from = upPx / height;
      const release = readRelease(upPx, height, Date.now() - at);
      if (release === 'tap') onTap(target);
      else if (release === 'swipe') onSwipe(from);
      else moving.start(LOCK_BACK_MS, (k) => pose(from * (1 - k)));
    }

    keepMoving($(`${id}-hint`), HINT.ms, (style, k) => {
      style.transform = `translateY(${-HINT.px * thereAndBack(k)}px)`;
    });
    $(id).addEventListener('mousedown', down);
    document.addEventListener('mousemove', move);
    document.addEventListener('mouseup', up);
    $('app-root').addEventListener('mouseleave', up);
    if (!REMOTE) return;
    $(id).addEventListener('touchstart', down, { passive: false });
    document.addEventListener('touchmove', move);
    document.addEventListener('touchend', up);
    document.addEventListener('touchcancel', up);
  }

  return {
    moving,
    pose,
    halt,
    listen,
    fade(k: number): void {
      $(id).style.opacity = String(k);
    },
    show(): void {
      setHidden($(id), false);
      pose(0);
    },
    hide(): void {
      halt();
      setHidden($(id), true);
      Object.assign($(id).style, { transform: '', opacity: '' });
    },
    slideAway(from: number, done: () => void): void {
      press = null;
      moving.start(slideAwayMs(from), (k) => pose(from + (1 - from) * k), done);
    },
  };
}
