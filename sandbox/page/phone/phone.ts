/*
 * Draws the game's phone and keeps it in step with the game. Installing builds the home icons once
 * and sets the fixed positions. After that each changed signal refreshes the clock, the Nimbla
 * icon and the open app, and also starts the slide follower, which keeps itself going while the
 * phone moves. Taps call levers on the global sandbox, and some of those are read while
 * installing, so the sandbox has to exist first.
 */
import nimblaIcon from '../../../src/game/gamephone/view/icon.svg';
import type { Game } from '../../game/game';
import { luaIcon } from '../../game/lua-half';
import {
  CLOSE_BUTTON,
  FREE_SLOT,
  isOnScreen,
  isSliding,
  offset,
  PHONE_APPS,
  PHONE_AREA,
  type PhoneApp,
  panelStands,
  type Rect,
} from '../../game/smartphone';
import { timeText } from '../../world/calendar';
import { now, playedZoi } from '../../world/world';
import { byId, fill, make, setBox } from '../dom';
import { glyph } from '../glyphs';
import { dateText } from '../hud';
import { APP_FACES } from './apps';

/**
 * Rectangles are given in screen coordinates, but these elements are placed inside the phone, so
 * the phone's own corner is subtracted. If the phone began at 1400, 100, a rectangle at 1450, 180
 * would land at 50, 80 with its size unchanged.
 */
const onGlass = ([x, y, w, h]: Rect): Rect => [x - PHONE_AREA[0], y - PHONE_AREA[1], w, h];

function homeIcon(name: string, rect: Rect, picture: HTMLElement, onclick: () => void): HTMLElement {
  const icon = make(
    'button',
    { className: 'app-icon', title: name, onclick },
    picture,
    make('span', {}, name),
  );
  setBox(icon, onGlass(rect));
  return icon;
}

function gameIcon(app: PhoneApp): HTMLElement {
  const face = APP_FACES[app];
  const icon = homeIcon(app, PHONE_APPS[app], glyph(face.glyph), () => sandbox.showPhoneApp(app));
  icon.style.setProperty('--tint', face.colour);
  return icon;
}

/**
 * A null app means the home screen. Both hidden flags are set before the early return, so going
 * home still hides the app that was open. Without a played Zoi the app keeps its heading and has
 * an empty list.
 */
function drawApp({ phone: { app }, world }: Game): void {
  byId('phone-home').hidden = app !== null;
  byId('phone-app').hidden = app === null;
  const played = playedZoi(world);
  if (!app) return;
  const rows = played ? APP_FACES[app].rows(world, played) : [];
  const back = { className: 'round', title: 'Back', onclick: () => sandbox.showPhoneApp(null) };
  // The rows are part of the key because the same app can have new content when the world changes.
  fill(byId('phone-app'), [app, rows], () => [
    make('h2', {}, make('button', back, glyph('back')), app),
    make('ul', {}, ...rows.map(([title, detail]) => make('li', {}, make('b', {}, title), detail))),
  ]);
}

function draw(game: Game): void {
  const moment = now(game.world);
  byId('phone-time').textContent = timeText(moment);
  // Strips a leading zero and the closing AM or PM: 09:05 AM becomes 9:05. The g flag matters,
  // since both ends can match in one string.
  byId('phone-clock').textContent = timeText(moment).replace(/^0| .M$/g, '');
  byId('phone-date').textContent = dateText(moment);
  const { shown, loading, unread } = luaIcon(game);
  byId('lua-icon').hidden = !shown;
  byId('lua-icon').classList.toggle('loading', loading);
  byId('lua-icon').classList.toggle('unread', unread);
  byId('panel-case').classList.toggle('shown', panelStands(game.view.rect));
  drawApp(game);
}

/** Draws the slide frame by frame from the same numbers that the game's commands report. */
function slideFollower({ phone }: Game): () => void {
  // Outlives a single call, so that the next one can cancel the frame still waiting.
  let frame = 0;
  return function follow() {
    // A changed signal can arrive while a frame is pending. Without the cancel, each such signal
    // would start another chain of frames beside the running one.
    cancelAnimationFrame(frame);
    // The chain ends by itself once the slide is over. The lines below still run on that last
    // pass, which draws the final position.
    if (isSliding(phone)) frame = requestAnimationFrame(follow);
    byId('phone').hidden = !isOnScreen(phone);
    byId('phone').style.translate = `${offset(phone)}px`;
  };
}

export function installPhone(game: Game): void {
  const ours = homeIcon('Nimbla', FREE_SLOT, make('img', { src: nimblaIcon, alt: '' }), sandbox.tapLuaIcon);
  ours.id = 'lua-icon';
  byId('phone-home').append(...(Object.keys(PHONE_APPS) as PhoneApp[]).map(gameIcon), ours);
  byId('phone-signal').append(glyph('signal'), glyph('battery'));
  byId('phone-close').append(glyph('close'));
  setBox(byId('phone'), PHONE_AREA);
  setBox(byId('panel-case'), PHONE_AREA);
  setBox(byId('phone-close'), onGlass(CLOSE_BUTTON));

  byId('phone-close').onclick = sandbox.phoneAway;
  // The game puts its phone away when the player clicks the world beside it.
  byId('town').addEventListener('click', sandbox.phoneAway);
  game.signals.changed.on(() => draw(game));
  game.signals.changed.on(slideFollower(game));
}
