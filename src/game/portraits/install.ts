/*
 * Ties portrait copying and the photo boxes to the game's events, timers and menu. A loaded save
 * forces a fresh copy, while coming back to the game and the timers ask for a sync.
 */
import { gameBack, saveLoaded } from '../../core/lifecycle';
import { onTimer } from '../../core/timers';
import { gamePhotoMenu } from '../../screens/people/photo-menu';
import { forgetOtherSave } from './addresses';
import { installPhotoBox } from './photos/box';
import { installCodeBox } from './photos/code-box';
import { photoMenuRows } from './photos/menu';
import { picks } from './picker';
import { copyPortraitsAnew, syncPortraits } from './sync';

export function installPortraits(): void {
  // Old faces are forgotten before the copy starts, since forgetting afterwards would wipe the new
  // stamps.
  saveLoaded.on('copy the portraits', (load) => {
    forgetOtherSave(load);
    return copyPortraitsAnew();
  });
  gameBack.on('copy the portraits', () => syncPortraits());
  onTimer('first portraits', () => syncPortraits());
  onTimer('portraits', () => syncPortraits({ background: true }));

  gamePhotoMenu.join({ rows: photoMenuRows });
  installPhotoBox();
  installCodeBox();
  onTimer('photo picker clean-up', () => picks()?.sweep());
}
