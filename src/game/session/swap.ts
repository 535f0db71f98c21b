/*
 * Registers the visible side of a change of owner. One `Swap` object goes through the steps:
 * raising the lock leaves a token on it, and the steps that write on the lock do nothing without
 * one.
 */
import { goHome } from '../../chrome/nav';
import { route } from '../../chrome/screens';
import { fillLockTop } from '../../chrome/sheet/clock-line';
import { clockRead, ownerChange, type Swap } from '../../core/lifecycle';
import { view } from '../../core/view';
import { lockFill, lockPreview, lockStart } from '../../screens/lock';
import { tooYoung } from '../town/world';

async function raiseLock(swap: Swap): Promise<void> {
  // `meet` awaits this, so the owner changes only after `lockStart` has resolved.
  if (swap.locked) swap.lockToken = await lockStart();
}

function returnToHub({ isSwap, locked }: Swap): void {
  if (!isSwap || route.screen === 'hub') return;
  route.profileTrail.length = 0;
  goHome(locked ? undefined : 'pop');
}

/** What the player sees of a swap: the lock screen, and behind it the new Zoi's hub. */
export function showSwaps(): void {
  ownerChange.on('raise the lock', raiseLock);
  ownerChange.on('name the owner on the lock', ({ lockToken }) => lockToken && lockPreview(lockToken));
  ownerChange.on('return to the hub', returnToHub);
  ownerChange.on('fill the lock', ({ lockToken, to }) => {
    if (lockToken && !tooYoung(to)) lockFill(lockToken);
  });
  clockRead.on('redraw the lock clock', () => view.lockShown && fillLockTop());
}
