import { bgCall } from '../../core/command';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { clock, contactById, session } from '../../core/session';
import { fullName } from '../../core/text';
import { onTimer } from '../../core/timers';
import { view } from '../../core/view';

function nameOf(id: string): string {
  return session.nameCache[id] || fullName(contactById(id) ?? {});
}

/** Only rumours that touch someone this phone knows of are taken. */
const cares = (ids: string[]): boolean => ids.some((id) => String(id) === session.ownerId || nameOf(id));

/** False without the brain's readers. */
function takeCalendarTags(): boolean {
  const { HalcyraSeenHear, HalcyraCalendar, HalcyraRumours, HalcyraNews } = services;
  if (!HalcyraSeenHear || !HalcyraCalendar) return false;
  const moves = HalcyraSeenHear.create({ told: (move) => services.HalcyraChat?.heardMove?.(move) });
  const rumours =
    HalcyraNews &&
    HalcyraRumours?.create({
      news: HalcyraNews,
      believes: () => 'yes',
      nameOf,
      log: (message: string, data?: unknown) => log.info('news', message, data),
      cares,
    });
  HalcyraCalendar.onTags = (tags) => {
    moves.take(tags);
    rumours?.take(tags);
  };
  return true;
}

function readCalendar(owner: string): void {
  const calendar = services.HalcyraCalendar;
  const now = calendar?.ticksAt(clock.dayNum ?? 0, clock.hour ?? 0, clock.minute ?? 0) ?? 0;
  calendar?.read(owner, now, bgCall).catch(() => {});
}

/** What the played Zoi saw or heard arrives as tags on their calendar; the brain's readers make sense of them. */
export function listenForHeardMoves(): void {
  const listening = takeCalendarTags();
  // With the panel open, the Today card's read brings the same tags.
  onTimer(
    'heard moves',
    () => session.ownerId && readCalendar(session.ownerId),
    () => listening && !view.panelOpen && !clock.paused,
  );
}
