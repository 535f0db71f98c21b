import { tourShowing } from '../../chrome/tour-state';
import { IN_GAME, REMOTE } from '../../core/host-env';
import { saveLoaded } from '../../core/lifecycle';
import { services } from '../../core/services';
import { clock, session } from '../../core/session';
import { onTimer } from '../../core/timers';
import { watchDeathsAndJail } from '../town/deaths-jail';
import { goneSet, world, worldReset } from '../town/world';
import { listenForHeardMoves } from './heard';

const WORLD_RETRY_MS = 5000;

function readNewWorld(): void {
  worldReset();
  if (!IN_GAME) return;
  void goneSet();
  setTimeout(() => world.landed || goneSet(), WORLD_RETRY_MS);
}

export function installSocial(): void {
  saveLoaded.on('forget the world', readNewWorld);
  saveLoaded.on('clear the ties', () => services.HalcyraTies?.clear?.());
  if (REMOTE) return;
  saveLoaded.on('drop old moods', () => services.HalcyraActions?.dropOldMoods?.());
  // Who has died is known before the first text.
  onTimer('world read', () => goneSet());
  onTimer(
    'plans',
    () => services.HalcyraPlans?.tick?.(),
    () => session.ownerId && clock.hour !== null && !tourShowing(),
  );
  listenForHeardMoves();
  watchDeathsAndJail();
}
