import { giveUpOverdueReads } from '../../core/gate/line';
import { inOutage, lookForOutage } from '../../core/gate/outage';
import { gameAway, gameBack } from '../../core/lifecycle';
import { log } from '../../core/log';

let awaySince: number | null = null;

function noteAway(): void {
  awaySince = Date.now();
  log.warn('gate', 'the game is not answering; each command is logged once until it is back');
  gameAway.run();
}

function noteBack(since: number): void {
  awaySince = null;
  log.info('gate', 'the game answers again', { after_s: Math.round((Date.now() - since) / 1000) });
  gameBack.run();
}

/** Once a second: tells the other modules when the game has stopped answering, and when it is back. */
export function watchGame(): void {
  lookForOutage();
  if (inOutage()) {
    if (awaySince === null) noteAway();
    giveUpOverdueReads();
  } else if (awaySince !== null) noteBack(awaySince);
}
