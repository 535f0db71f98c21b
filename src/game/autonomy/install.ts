import { tour } from '../../chrome/tour';
import { saveLoaded } from '../../core/lifecycle';
import { services } from '../../core/services';
import { clock, session } from '../../core/session';
import { onTimer } from '../../core/timers';
import { goodWordSay, keepForLater } from '../social/blocks/good-words';
import { installCalls } from './calls/install';
import { listenForHeardMoves } from './heard';

export function installAutonomy(): void {
  saveLoaded.on('clear the ties', () => services.HalcyraTies?.clear?.());
  saveLoaded.on('drop old moods', () => services.HalcyraActions?.dropOldMoods?.());
  onTimer(
    'plans',
    () => services.HalcyraPlans?.tick?.(),
    () => session.ownerId && clock.hour !== null && !tour.showing(),
  );
  services.HalcyraPlans?.setup?.({ wordDone: goodWordSay, wordLost: keepForLater });
  installCalls();
  listenForHeardMoves();
}
