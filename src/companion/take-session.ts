import { goHome } from '../chrome/nav';
import { render, route } from '../chrome/screens';
import { saveState } from '../core/host-env';
import {
  AFTER_ANOTHER_SAVE,
  BEFORE_ANOTHER_SAVE,
  ownerChange,
  type Swap,
  saveLoaded,
} from '../core/lifecycle';
import { log } from '../core/log';
import { forgetNames, type SessionPush, session, UNNAMED } from '../core/session';
import { lockFill, lockRename, lockStart } from '../screens/lock';
import { calling } from '../screens/ports';
import { drawYoung } from './banners/young';
import { countLoad } from './boot';
import { loseCall } from './calls/hang-up';

const pushes = {
  /** The newest session that waits for the lock screen to cover a swap. */
  waiting: null as SessionPush | null,
  /** The last Zoi that any session named: one without may have come in between. */
  lastOwner: null as string | null,
  /** Another save has been told of since the last session was taken over. */
  otherSave: false,
};

const ownerOf = ({ ownerId }: SessionPush): string | null => (ownerId == null ? null : String(ownerId));

function runLoadSteps(steps: typeof BEFORE_ANOTHER_SAVE | typeof AFTER_ANOTHER_SAVE): void {
  for (const step of steps) saveLoaded.runStep(step, { state: saveState(), real: true });
}

/**
 * At once, even when the lock has yet to cover the old screens: the data behind them is the other save's already,
 * and nothing that was asked or typed about the last one's people may pass for these.
 */
function leaveLastSave(): void {
  pushes.otherSave = true;
  countLoad();
  forgetNames();
  runLoadSteps(BEFORE_ANOTHER_SAVE);
}

function saveOpenEdits(swap: Swap): void {
  session.ownerId = swap.from;
  ownerChange.runStep('save the card edits', swap);
  ownerChange.runStep('save the memory edits', swap);
}

function takeFields(push: SessionPush, samePhone: boolean): void {
  if (push.ownerId !== undefined) session.ownerId = ownerOf(push);
  if (push.ownerName) session.ownerName = push.ownerName;
  const { ownerId, ownerName, nameCache } = session;
  if (ownerId && ownerName === UNNAMED) session.ownerName = nameCache[ownerId] ?? UNNAMED;
  else if (ownerId) nameCache[ownerId] = ownerName;
  Object.assign(session.clock, push.clock);
  session.contacts = push.contacts ?? session.contacts;
  session.firstNames = push.firstNames ?? session.firstNames;
  // The phone's own read of Contacts knows people that the game has not read yet, such as a child with no number.
  if (push.known) session.known = { ...(samePhone && session.known), ...push.known };
}

function takeSession(push: SessionPush): void {
  const [from, to] = [pushes.lastOwner, ownerOf(push)];
  const swap = to ? { from, to, isSwap: from !== null && from !== to, locked: false } : null;
  const { otherSave } = pushes;
  pushes.lastOwner = to ?? from;
  pushes.otherSave = false;

  if (swap?.isSwap && !otherSave) saveOpenEdits(swap);
  takeFields(push, !otherSave && !swap?.isSwap);
  lockRename();
  // The hub is shown anew as well, which closes a question over it.
  if ((otherSave || swap?.isSwap) && !calling.live()) goHome();
  else if (otherSave) loseCall();
  // Rebuilding a screen under a finger would lose the tap, and only the hub shows the clock.
  if (!push.quiet || route.screen === 'hub') render();
  if (otherSave) runLoadSteps(AFTER_ANOTHER_SAVE);
}

async function swapUnderLock(push: SessionPush): Promise<void> {
  pushes.waiting = push;
  log.info('owner', 'possessed Zoi changed', { from: session.ownerId, to: ownerOf(push) });
  const token = await lockStart();
  const newest = pushes.waiting ?? push;
  pushes.waiting = null;
  takeSession(newest);
  drawYoung(true);
  lockFill(token);
}

/** Neither a clock-only push nor a redraw request may replace the push that carries the swap. */
function laidOver(waiting: SessionPush, push: SessionPush): SessionPush {
  if (push.quiet) return { ...waiting, ...push, quiet: false };
  return Object.keys(push).length ? push : waiting;
}

/** The phone app asks the game nothing: this is how it learns whose phone it is. */
export function onSession(push: SessionPush): void {
  const owner = ownerOf(push);
  if (push.otherSave) leaveLastSave();
  if (push.saveId) saveState().hcSaveId = push.saveId;
  if (pushes.waiting) pushes.waiting = laidOver(pushes.waiting, push);
  // A call goes on through a swap, and its End button stays in sight.
  else if (owner && session.ownerId && owner !== session.ownerId && !calling.live()) void swapUnderLock(push);
  else takeSession(push);
}
