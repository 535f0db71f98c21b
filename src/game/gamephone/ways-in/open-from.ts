import type { Target } from '../../../chrome/frame';
import { sleep } from '../../../core/async';
import { msSince } from '../../../core/basics/numbers';
import { call } from '../../../core/command';
import { inOutage } from '../../../core/gate/outage';
import { log } from '../../../core/log';
import { session } from '../../../core/session';
import { view } from '../../../core/view';
import { goTo } from '../../../screens/messages/go-to';
import { checkOwner } from '../../session/owner';
import { ownerInCar, ownerTooYoung } from '../barred';
import { scaled } from '../rect';
import { alone, BASE_WIDTH, game, settled } from '../state';
import { USUAL_AREA } from '../view/boxes';
import { openPanel, sayInCar } from '../view/panel';
import { slidePanel } from '../view/panel-motion';
import { usualCloseButton } from '../window/grid';
import { pressHudPhone } from '../window/phone-window';
import { schedulePoll } from '../window/poll';
import { type Spot, savedSpot } from '../window/spot';

const PENDING_MS = 6000;
const SWITCH_CHECKS = 8;
const SWITCH_CHECK_GAP_MS = 700;

/** The newest notification tap that waits for the game's phone to settle. */
let pending: { target: Target; at: number } | null = null;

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
    void switchThenOpen(zoi, target);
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
  if (tap && !view.panelOpen && msSince(tap.at) <= PENDING_MS) openOverPhone(tap.target);
}
