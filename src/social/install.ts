import { IN_GAME } from '../core/host-env';
import { saveLoaded } from '../core/lifecycle';
import { onTimer } from '../core/timers';
import { goneSet, world, worldReset } from './world';

const WORLD_RETRY_MS = 5000;

function readNewWorld(): void {
  worldReset();
  if (!IN_GAME) return;
  void goneSet();
  setTimeout(() => world.landed || goneSet(), WORLD_RETRY_MS);
}

export function installSocial(): void {
  saveLoaded.on('forget the world', readNewWorld);
  // Who has died is known before the first text.
  onTimer('world read', () => goneSet());
}
