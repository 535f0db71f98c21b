import { guarded } from '../../core/async';
import { bgCall } from '../../core/command';
import { services } from '../../core/services';
import { clock, session } from '../../core/session';
import { onTimer } from '../../core/timers';
import { view } from '../../core/view';
import { readCalendar } from '../../screens/today/live-calendar';
import { witnessSetup } from './events/witness';
import { newsModules, rumoursSetup } from './news/modules';

/** False without the brain's readers. */
function takeCalendarTags(): boolean {
  const { HalcyraSeenHear, HalcyraCalendar } = services;
  if (!HalcyraSeenHear || !HalcyraCalendar) return false;
  const witness = witnessSetup();
  const moves = HalcyraSeenHear.create({
    told(move) {
      services.HalcyraChat?.heardMove?.(move);
      witness?.take(move);
    },
  });
  rumoursSetup();
  HalcyraCalendar.onTags = (tags) => {
    guarded('plans', 'the reading of heard moves', () => moves.take(tags));
    newsModules.rumourHear?.take(tags);
  };
  return true;
}

function readTags(): void {
  const calendar = services.HalcyraCalendar;
  if (calendar && session.ownerId) readCalendar(calendar, session.ownerId, bgCall).catch(() => {});
}

/** What the played Zoi saw or heard arrives as tags on their calendar; the brain's readers make sense of them. */
export function listenForHeardMoves(): void {
  const listening = guarded('plans', 'the readers of heard moves', takeCalendarTags);
  // With the panel open, the Today card's read brings the same tags.
  onTimer('heard moves', readTags, () => listening && !view.panelOpen && !clock.paused);
}
