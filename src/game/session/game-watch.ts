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

/** Once a second: frees whoever waits too long, and tells the others when the game stops answering and is back. */
export function watchGame(): void {
  lookForOutage();
  if (inOutage()) {
    if (awaySince === null) noteAway();
  } else if (awaySince !== null) noteBack(awaySince);
  giveUpOverdueReads();
}
