/*
 * Connects the conversation store and the exchanges to the events of the game: a change of owner,
 * the clock, a death and the loading of a save. It also lends the reconsidering code a way to
 * start an exchange and sets up two timers.
 */
import { clockRead, ownerChange, saveLoaded, zoiDied } from '../../core/lifecycle';
import { log } from '../../core/log';
import { onTimer } from '../../core/timers';
import { reconsidering } from '../social/blocks/reconsider';
import { checkNewDay, forgetLastDay } from '../store/compact';
import { migrateLegacy } from '../store/migrate';
import { convos } from '../store/records';
import { ownerKnown } from '../town/contacts';
import { startExchange } from './start';
import { stopExchanges, stopTheDead } from './stop';
import { checkBack, resumeAfterLoad, resumeOnceKnown } from './upkeep';

/** The conversation store and the exchanges. The screens that draw them have installs of their own. */
export function installExchange(): void {
  ownerChange.on('fold the legacy threads', migrateLegacy);
  clockRead.on('count a turned day', checkNewDay);
  zoiDied.on('stop their ring and replies', stopTheDead);

  saveLoaded.on('forget the last day', forgetLastDay);
  saveLoaded.on('log the load', () =>
    log.info('state', 'game save loaded', { conversations: Object.keys(convos()).length }),
  );
  saveLoaded.on('stop the exchanges', ({ real }) => stopExchanges(real));
  saveLoaded.on('resend what was left on sent', resumeAfterLoad);

  // The blocker takes the responder's place, so it is the blocker who is asked, and the waiter
  // hears how it ended.
  reconsidering.join({
    askBlocker: (conv, other, blocker, event, waiter) =>
      startExchange(conv, other, blocker, 'unblock', event, waiter),
  });

  // ownerKnown goes along as the condition for the check, while the resending below has none here.
  onTimer('check back', checkBack, ownerKnown);
  onTimer('resend what was left on sent', resumeOnceKnown);
}
