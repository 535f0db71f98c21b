import type { Game } from '../game/game';
import { PHONE_AREA, SCREEN } from '../game/smartphone';
import { byId } from './dom';

/** The phone with a little air above and below it, and with the room to its right. */
const PHONE_ROOM = { width: 490, height: PHONE_AREA[3] + 70 };

/**
 * The game's screen shrinks only once the phone itself would not fit, which keeps it readable on a laptop: what
 * falls outside the window is empty anyway.
 */
function screenScale(): number {
  const phoneFits = Math.min(innerWidth / PHONE_ROOM.width, innerHeight / PHONE_ROOM.height);
  return Math.min(Math.max(1, innerHeight / SCREEN.height), phoneFits);
}

/** The town always fills the window. */
function fitToWindow(): void {
  const { style } = document.documentElement;
  style.setProperty('--town-scale', String(Math.max(innerWidth / SCREEN.width, innerHeight / SCREEN.height)));
  style.setProperty('--screen-scale', String(screenScale()));
}

/**
 * The mod's view is drawn, and takes clicks, only inside its content rectangle. With the phone put away that is a
 * banner at the top of the screen, which a low window would cut off.
 */
function showView({ view }: Game): void {
  const [x, y, w, h] = view.rect;
  const windowTop = (SCREEN.height - innerHeight / screenScale()) / 2;
  const { style } = byId('app');
  style.clipPath = `inset(${y}px ${SCREEN.width - x - w}px ${SCREEN.height - y - h}px ${x}px)`;
  style.translate = `0 ${Math.max(0, windowTop - y)}px`;
}

export function installStage(game: Game): void {
  fitToWindow();
  addEventListener('resize', () => {
    fitToWindow();
    showView(game);
  });
  game.signals.changed.on(() => showView(game));
}

export function loadApp(): void {
  byId<HTMLIFrameElement>('app').src = '/src/game.html';
}
