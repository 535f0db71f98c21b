import { $, isHidden, setHidden } from '../../core/basics/dom';
import { isTaking, stopTaking } from '../keyboard/take';
import { motion, motionMs } from '../tween';

export const CONFIRM_MS = motionMs(160);

interface Dialog {
  /** True until its fade-out has ended. */
  showing(): boolean;
  open(): void;
  close(instant: boolean): void;
  /** A tap on the dimmed backdrop, not on the card. */
  onTapOutside(action: () => void): void;
}

const dismissals: ((instant: boolean) => void)[] = [];

/** For what lies over the screens without being a dialog, and goes with them. */
export const dismissWithDialogs = (dismiss: () => void): void => void dismissals.push(dismiss);

/** Closes whichever are open, at once and without running any action. */
export function dismissDialogs(): void {
  for (const dismiss of dismissals) dismiss(true);
}

/** By id. One that is fading out has its answer, and is open no more. */
const open = new Set<string>();
let afterAnswer: (() => void) | null = null;

export const dialogOpen = (): boolean => open.size > 0;

/** Runs once the player has closed a dialog, and never if the open ones go with their screen. */
export function whenAnswered(action: () => void): void {
  afterAnswer = action;
}

function closed(id: string, instant: boolean): void {
  const action = afterAnswer;
  afterAnswer = null;
  open.delete(id);
  if (!instant) action?.();
}

/** A box that is hidden while it holds the focus never gives the game its keyboard back. */
export function letBoxGo(box: HTMLElement): void {
  if (isTaking(box)) stopTaking('the dialog closed');
  if (document.activeElement === box) box.blur();
}

/** The backdrop of that id and the one card in it, which shrinks into place from `fromScale`. */
export function dialog(id: string, fromScale: number, dismiss: (instant: boolean) => void): Dialog {
  dismissals.push(dismiss);
  const fade = motion();
  const card = () => $(id).firstElementChild as HTMLElement;
  const showing = () => !isHidden($(id));

  function rest(): void {
    $(id).style.opacity = '';
    card().style.transform = '';
  }
  function hide(): void {
    fade.stop();
    setHidden($(id), true);
    rest();
  }
  function fadeIn(k: number): void {
    $(id).style.opacity = String(k);
    card().style.transform = `scale(${(fromScale + (1 - fromScale) * k).toFixed(4)})`;
  }
  function fadeOut(k: number): void {
    $(id).style.opacity = String(1 - k);
  }

  return {
    showing,
    open() {
      open.add(id);
      setHidden($(id), false);
      fade.start(CONFIRM_MS, fadeIn, rest);
    },
    close(instant) {
      if (!showing()) return;
      closed(id, instant);
      if (instant) hide();
      else fade.start(CONFIRM_MS, fadeOut, hide);
    },
    onTapOutside(action) {
      $(id).addEventListener('click', (event) => event.target === event.currentTarget && action());
    },
  };
}
