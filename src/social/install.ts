/*
 * Has a loaded save clear what is remembered of the world and, in the game, read it anew; also
 * passes the game's activated events to `onDeath`.
 */
import { guarded } from '../core/async';
import { host, IN_GAME } from '../core/host-env';
import { saveLoaded } from '../core/lifecycle';
import { onTimer } from '../core/timers';
import { forgetJail, onDeath } from './deaths-jail';
import { goneSet, onWorldReset, world, worldReset } from './world';

const WORLD_RETRY_MS = 5000;

function readNewWorld(): void {
  worldReset();
  if (!IN_GAME) return;
  void goneSet();
  // One retry, skipped if a read has landed by then.
  setTimeout(() => world.landed || goneSet(), WORLD_RETRY_MS);
}

export function installSocial(): void {
  saveLoaded.on('forget the world', readNewWorld);
  // Who has died is known before the first text.
  onTimer('world read', () => goneSet());
  onWorldReset(forgetJail);
  // The outer guard covers the registering, the inner one each event that comes later.
  guarded('dm', 'listening for deaths', () =>
    host.inzoi?.trigger?.onActivated?.((event) => guarded('dm', 'the death event', () => onDeath(event))),
  );
}
