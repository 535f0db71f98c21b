import type { Game } from '../game/game';
import { PHONE_AREA, SCREEN } from '../game/smartphone';
import { byId } from './dom';

/** The phone with a little air above and below it, and with the room to its right. */
const PHONE_ROOM = { width: 490, height: PHONE_AREA[3] + 70 };

/**
 * The town always fills the window. The game's screen shrinks only once the phone itself would not fit,
 * which keeps it readable on a laptop: what falls outside the window is empty anyway.
 */
function fitToWindow(): void {
  const cover = Math.max(innerWidth / SCREEN.width, innerHeight / SCREEN.height);
  const phoneFits = Math.min(innerWidth / PHONE_ROOM.width, innerHeight / PHONE_ROOM.height);
  const { style } = document.documentElement;
  style.setProperty('--town-scale', String(cover));
  style.setProperty('--screen-scale', String(Math.min(Math.max(1, innerHeight / SCREEN.height), phoneFits)));
}

/** The mod's view is drawn, and takes clicks, only inside its content rectangle. */
function clipView({ view }: Game): void {
  const [x, y, w, h] = view.rect;
  byId('app').style.clipPath = `inset(${y}px ${SCREEN.width - x - w}px ${SCREEN.height - y - h}px ${x}px)`;
}

export function installStage(game: Game): void {
  fitToWindow();
  addEventListener('resize', fitToWindow);
  game.signals.changed.on(() => clipView(game));
}

export function loadApp(): void {
  byId<HTMLIFrameElement>('app').src = '/src/game.html';
}
