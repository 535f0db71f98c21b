/*
 * Connects the game phone to the rest of the app in one call, which hands the frame its layout and
 * back actions, subscribes to owner changes and to the game's return, and gives the timers their
 * recurring jobs. The work itself is done in the imported handlers, which meet through shared
 * state such as `view.appReady` and the open panel. A swap to an owner who is too young both hides
 * the icon and closes the panel.
 */
import { frame } from '../../chrome/frame';
import { notify } from '../../chrome/notices/banner';
import { GAME_AWAY } from '../../chrome/notices/status-bar';
import { $ } from '../../core/basics/dom';
import { inOutage } from '../../core/gate/outage';
import { gameBack, ownerChange, type Swap } from '../../core/lifecycle';
import { log } from '../../core/log';
import { session } from '../../core/session';
import { onTimer } from '../../core/timers';
import { view } from '../../core/view';
import { tooYoung, world } from '../town/world';
import { updateTileBadge } from './lua/badge';
import { markLoading, markReady, sayReady, sendHide } from './lua/link';
import { look } from './tracking/look';
import { closePanel, pressCorner, returnToPhone } from './view/panel';
import { layout } from './view/place';
import { wirePresses } from './view/press';
import { blockTick, resumeBlockCheck } from './ways-in/blocking';
import { carCheck } from './ways-in/car-rule';
import { menuCheck } from './ways-in/menu-watch';
import { openFrom } from './ways-in/open-from';
import { startPolling, watchPoll } from './window/poll';
import { loadPlaces } from './window/spot';

function closeForChild({ to }: Swap): void {
  if (!tooYoung(to)) return;
  log.info('owner', 'this Zoi is too young for a phone; Nimbla stays closed', {
    zoi: to,
    age: world.ageById[to],
  });
  closePanel();
  layout();
}

/** A game that fails from the start never shows where its phone is, so there is no icon to press. */
function offerWayIn(): void {
  notify({ key: 'game', app: 'talk', title: 'Nimbla', text: GAME_AWAY, target: { app: 'hub' } });
}

export function installGamePhone(): void {
  frame.join({ layout, backOut: returnToPhone, openFrom });
  $('game-x').addEventListener('click', pressCorner);
  loadPlaces();
  wirePresses();

  // A second swap before `markReady` finds `appReady` false and writes nothing more. `markLoading`
  // also clears the echoed tag, without which `sayReady` would take the same session tag for old
  // news and leave the ring turning.
  ownerChange.on('show the loading ring', () => view.appReady && markLoading());
  // Runs for older owners too: their `false` is what brings the icon back after a child.
  ownerChange.on('hide the icon from a child', ({ to }) => sendHide(tooYoung(to)));
  ownerChange.on('say ready', markReady);
  ownerChange.on('close for a child', closeForChild);
  gameBack.on('look for blocking screens again', resumeBlockCheck);

  // Repeated because a restarted Lua half waits for a new tag; once one is echoed, the tag is read
  // again at most every 10 s.
  onTimer('ready signal', sayReady);
  onTimer('game phone poll', () => startPolling(look));
  onTimer('game phone watchdog', watchPoll);
  onTimer('unread badge', updateTileBadge);
  onTimer('smartphone menu', menuCheck);
  onTimer('way in without the game', offerWayIn, () => inOutage() && !session.ownerId && !view.panelOpen);
  onTimer('car check', carCheck);
  onTimer('blocking screens', blockTick);
}
