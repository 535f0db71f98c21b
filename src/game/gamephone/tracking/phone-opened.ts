import { clockText, learnClock } from '../../../chatkit/thread/rules/clock';
import { render } from '../../../chrome/screens';
import { guarded } from '../../../core/async';
import { refreshClock } from '../../../core/clock';
import { log } from '../../../core/log';
import { services } from '../../../core/services';
import { clock } from '../../../core/session';
import { checkOwner } from '../../session/owner';
import { refreshContacts } from '../../town/contacts';
import { game } from '../state';
import { findWidgets } from '../window/game-ui';

const TIME_LIKE = /^\D{0,12}\d{1,2}:\d\d\D{0,12}$/;
const HAS_WORDS = /[^\d:\s]/;

/** The status bar carries the AM or PM words when the game uses them; the big home clock never does. */
async function timeOnPhone(): Promise<string | undefined> {
  const widgets = await findWidgets({ text: ':', window: game.win, limit: 10 });
  const times = widgets.map(({ text }) => String(text ?? '').trim()).filter((text) => TIME_LIKE.test(text));
  return times.find((text) => HAS_WORDS.test(text)) ?? times[0];
}

/** The app writes times the way the game's own phone does. */
async function learnClockFormat(): Promise<void> {
  await refreshClock(true);
  if (!game.win || clock.hour === null) return;
  const shown = await timeOnPhone();
  if (!shown || !learnClock(shown, clock.hour, clock.minute ?? undefined)) return;
  log.info('phone', 'clock format learned', { shown, sample: clockText('19:05') });
  render();
  services.HalcyraChat?.redraw?.();
}

async function checkWhosePhone(): Promise<void> {
  // A swap reads the new Zoi's contacts itself.
  if (!(await checkOwner())) await refreshContacts();
}

/** The player is about to look at the app, so what it shows is brought up to date. */
export function onGamePhoneOpened(): void {
  game.firstOpenedAt ||= Date.now();
  guarded('phone', 'learning the clock format', learnClockFormat);
  guarded('phone', 'checking whose phone it is', checkWhosePhone);
}
