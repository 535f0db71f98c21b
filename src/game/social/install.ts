import { gate } from '../../core/gate';
import { ownerChange } from '../../core/lifecycle';
import { clock, session } from '../../core/session';
import { onTimer } from '../../core/timers';
import { wordLaterTick } from './blocks/good-words';
import { markOwner } from './treat/excuses';

export function installSocial(): void {
  ownerChange.on('note the take-over', ({ to }) => markOwner(to));
  onTimer('waiting good words', wordLaterTick, () => session.ownerId && !clock.paused && !gate.frontOn());
}
