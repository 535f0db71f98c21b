import { gameBack, saveLoaded } from '../../core/lifecycle';
import { onTimer } from '../../core/timers';
import { copyPortraitsAnew, syncPortraits } from './sync';

export function installPortraits(): void {
  saveLoaded.on('copy the portraits', copyPortraitsAnew);
  gameBack.on('copy the portraits', () => syncPortraits(false));
  onTimer('first portraits', () => syncPortraits(false));
  onTimer('portraits', () => syncPortraits(false, true));
}
