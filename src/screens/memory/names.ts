/*
 * Names whoever a memory page is about: the `TALK` page takes the player's trimmed name, or a form
 * of "you" when that is blank, and other ids go through `shownName`.
 */
import { shownName } from '../../conversations/names';
import { door } from '../../core/door';
import { firstNameIn } from '../../core/session';
import { sharedCfg } from '../../core/settings';
import { TALK } from '../open-profile';

const playerName = (): string => sharedCfg().playerName?.trim() ?? '';

/** As a title. */
export const memName = (about: string): string =>
  about === TALK ? playerName() || 'You' : shownName(door.threads.get(about), about);

/** Inside a sentence. */
export const personName = (about: string): string =>
  about === TALK ? playerName() || 'you' : firstNameIn(memName(about));
