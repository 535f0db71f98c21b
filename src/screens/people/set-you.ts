import { route } from '../../chrome/screens';
import { $ } from '../../core/basics/dom';
import { door } from '../../core/door';
import { log } from '../../core/log';
import type { Settings } from '../../core/records/settings-record';
import { services } from '../../core/services';
import { reloadCard } from '../open-profile';
import { drawRows } from './rows/edit';
import { profileSaved } from './rows/values';

export type YouKey = Exclude<Extract<keyof Settings, `player${string}`>, 'playerPhotoAt'>;

/** Stores one field of the player's own profile, which is the same in every save. */
export function setYou(key: YouKey, value: string): void {
  if (!services.HalcyraChat) return;
  // The time lets the newest choice of photo win over an older copy of the settings.
  const stored = door.cfg.update({
    [key]: value,
    ...(key === 'playerPhoto' && { playerPhotoAt: Date.now() }),
  });
  if (route.screen === 'profile' && route.profileId === 'player') reloadCard();
  else drawRows($('scr-profile'));
  profileSaved(stored, { line: 'you-status' });
  log.info('settings', 'player profile saved', { key, length: value.length });
}
