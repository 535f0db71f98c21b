import { askConfirm } from '../../../chrome/dialogs/confirm';
import { samePlayed } from '../../../core/async';
import { door } from '../../../core/door';
import { log } from '../../../core/log';
import { ownerFirst, session } from '../../../core/session';
import { sharedCfg } from '../../../core/settings';

/** While true, the Ruza' own words about people, their key memories and what they know cannot be changed. */
export const feelingsLocked = (): boolean => sharedCfg().editFeelings !== true;

/** Asks, then wipes the played Zoi's own note about somebody. `after` redraws. */
export function forgetFeeling(about: string, after: () => void): void {
  const owner = session.ownerId;
  if (feelingsLocked() || !owner) return;
  const sameZoi = samePlayed();
  askConfirm({
    title: 'Forget this note?',
    msg: `${ownerFirst()} will start fresh about them.`,
    yes: 'Forget',
    onYes() {
      if (!sameZoi()) return log.info('memory', 'nothing was forgotten: the played Zoi changed', { about });
      door.memory.setOpinion(owner, about, '', 'player');
      door.memory.save();
      log.info('memory', 'a note was forgotten', { owner, about });
      after();
    },
  });
}
