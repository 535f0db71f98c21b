import { goHome, nav, show } from '../../../chrome/nav';
import type { Target } from '../../../chrome/neighbours';
import { route, type ScreenName } from '../../../chrome/screens';
import { SLIDE_MS } from '../../../chrome/tween';
import { sleep } from '../../../core/async';
import { call } from '../../../core/command';
import { inOutage } from '../../../core/gate/outage';
import { REMOTE } from '../../../core/host-env';
import { log } from '../../../core/log';
import { services } from '../../../core/services';
import { session } from '../../../core/session';
import { view } from '../../../core/view';
import { openThread } from '../../../screens/messages/open-thread';
import { scrollThreadTo } from '../../../screens/messages/thread/thread';
import { checkOwner } from '../../session/owner';
import { ownerInCar, ownerTooYoung } from '../barred';
import { scaled } from '../rect';
import { alone, BASE_WIDTH, game, settled } from '../state';
import { usualCloseButton } from '../tracking/grid';
import { pressHudPhone } from '../tracking/phone-window';
import { schedulePoll } from '../tracking/poll';
import { USUAL_AREA } from '../view/boxes';
import { openPanel, sayInCar } from '../view/panel';
import { slidePanel } from '../view/panel-motion';
import { type Spot, savedSpot } from '../view/spot';

const PENDING_MS = 6000;
const SWITCH_CHECKS = 8;
const SWITCH_CHECK_GAP_MS = 700;
const SCROLL_AFTER_SLIDE_MS = 120;
const SCROLL_AFTER_SHOW_MS = 200;

/** The newest notification tap that waits for the game's phone to settle. */
let pending: { target: Target; at: number } | null = null;

/** Scrolls to the target's message and pulses it, if its chat is still the one on screen. */
export function toMessage(target?: Target | null): void {
  if (!target?.msg) return;
  if (target.app !== 'dms') {
    if (route.screen === 'halcyra') services.HalcyraChat?.scrollToMsg?.(target.msg);
  } else if (route.screen === 'thread' && route.openId === String(target.id)) {
    scrollThreadTo(target.msg);
  }
}

function enter(screen: ScreenName, animate: boolean): void {
  if (animate) nav(screen);
  else {
    route.stack = ['hub'];
    show(screen);
  }
}

function enterThread(id: string, animate: boolean): void {
  if (!animate) route.stack = ['hub', 'list'];
  openThread(id, !animate);
}

/** Shows the target with the screens under it that Back would usually walk out through. */
export function goTo(target: Target, animate: boolean): void {
  if (!animate) goHome();
  if (target.app === 'hub') return;
  if (target.app === 'dms' && target.id) enterThread(String(target.id), animate);
  else enter(target.app === 'backup' ? 'backup' : 'halcyra', animate);
  if (!target.msg || target.app === 'backup') return;
  setTimeout(toMessage, animate ? SLIDE_MS + SCROLL_AFTER_SLIDE_MS : SCROLL_AFTER_SHOW_MS, target);
}

function openOverPhone(target: Target): void {
  // After a refusal the chat must not be shown to nobody: that would mark it as read.
  if (openPanel()) goTo(target, false);
}

/** The game's phone stays in the pocket. */
function openAloneAt({ rect, xRect }: Spot, target: Target): void {
  if (ownerInCar()) {
    sayInCar();
    return;
  }
  view.panelOpen = true;
  Object.assign(alone, { state: 'alone', rect, xRect });
  goTo(target, false);
  slidePanel('in');
  schedulePoll();
}

function usualSpot(): Spot {
  const rect = scaled(USUAL_AREA, game.sw / BASE_WIDTH);
  return { sw: game.sw, rect, xRect: usualCloseButton(rect, game.size) };
}

function takeRoad(target: Target): void {
  // A game that does not answer takes no phone out either.
  const spot = savedSpot() ?? (inOutage() ? usualSpot() : null);
  if (view.panelOpen) {
    if (alone.state !== 'leaving') goTo(target, true);
  } else if (game.open && settled()) openOverPhone(target);
  else if (!game.open && spot) openAloneAt(spot, target);
  else {
    pending = { target, at: Date.now() };
    if (!game.open) void pressHudPhone();
  }
}

async function switchThenOpen(zoi: string, target: Target): Promise<void> {
  log.info('phone', 'banner tapped for a Zoi you have swapped away from; switching to them');
  await call('entity.possess', { entity_id: Number(zoi) });
  for (let check = 0; check < SWITCH_CHECKS; check++) {
    if (check > 0) await sleep(SWITCH_CHECK_GAP_MS);
    await checkOwner();
    if (session.ownerId === zoi) return openFrom(target);
  }
  log.warn('phone', 'switch to the other Zoi did not happen; not opening');
}

/** Opens the app at a notification's target, from wherever the panel and the game's phone are. */
export function openFrom(target?: Target | null): void {
  if (!target) return;
  const zoi = target.zoi ? String(target.zoi) : null;
  if (zoi && zoi !== session.ownerId) {
    if (!REMOTE) void switchThenOpen(zoi, target);
    else
      log.info('phone', 'a notification for a Zoi who is not played now: the phone app does not switch Ruza');
  } else if (ownerTooYoung()) {
    log.info('phone', 'banner tapped, but this Zoi is too young for a phone; not opening');
  } else {
    log.info('phone', `banner tapped; opening ${target.app}`, { panel: view.panelOpen, phone: game.open });
    takeRoad(target);
  }
}

/** Finishes the tap that waited, now that the game's phone has settled. */
export function openPending(): void {
  const tap = pending;
  pending = null;
  if (tap && !view.panelOpen && Date.now() - tap.at <= PENDING_MS) openOverPhone(tap.target);
}

declare module '../../../core/services' {
  interface Services {
    HalcyraToMessage: typeof toMessage;
  }
}
