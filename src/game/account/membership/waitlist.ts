/** A member for whom no seat is free keeps the sign-in's token as a place in line; `lw` is "link wait". */

import { clamp, msSince } from '../../../core/basics/numbers';
import { door } from '../../../core/door';
import { log } from '../../../core/log';
import type { Settings } from '../../../core/records/settings-record';
import { sharedCfg } from '../../../core/settings';
import type { Reply } from '../../../screens/account/api';
import { type Fields, isFilled } from '../../../screens/account/rules/answers';
import { polled, pollPath } from '../../../screens/account/rules/sign-in';
import { dropKeyNews, patNewsSet } from '../../../screens/account/state/news';
import { drawLinkRows, inSight } from '../../../screens/account/state/redraw';
import { hbDown, hbHold, hbKick } from '../heartbeat';
import { hbEvery } from '../heartbeat-rules';
import { waitlistPoller as poller } from './state';
import { linkStore } from './store';

const LW_MIN_MS = 60_000;
/**
 * In seconds, like the service's poll_again_s; placeFrom turns them into milliseconds.
 */
const PACE_S = { usual: 600, least: 60, most: 3600 };
const LW_ERR_MS = 120_000;
const ERR_JITTER_MS = 60_000;
const COUNT_BELOW = 10_000_000;

type SavedPlace = Required<NonNullable<Settings['linkWait']>>;

/**
 * Without a filled token there is no place, whatever else is saved. Missing numbers become 0,
 * which stands for unknown.
 */
function lwGet(): SavedPlace | null {
  const { token, position = 0, present = 0, inLine = 0, at = 0, next = 0 } = sharedCfg().linkWait ?? {};
  return isFilled(token) ? { token, position, present, inLine, at, next } : null;
}

const lwSave = (linkWait: SavedPlace): void => void door.cfg.update({ linkWait });

/**
 * Takes whole numbers from 1 to 9,999,999 and turns the rest into 0: "12.7" gives 12, while "abc",
 * -3 and 10,000,000 give 0.
 */
function lwCount(value: unknown): number {
  const count = Math.trunc(Number(value));
  return count > 0 && count < COUNT_BELOW ? count : 0;
}

/** The place as an answer gives it. One that names no position leaves the last known. */
function placeFrom(token: string, answer: Fields, now: number, lastPosition = 0): SavedPlace {
  const asked = answer.poll_again_s;
  // A request for 5 s becomes 60 and one for 9000 s becomes 3600. Zero, a negative number or a
  // number sent as text gives the usual 600.
  const pace = clamp(
    typeof asked === 'number' && asked > 0 ? asked : PACE_S.usual,
    PACE_S.least,
    PACE_S.most,
  );
  const position = lwCount(answer.position) || lastPosition;
  return {
    token,
    position,
    present: lwCount(answer.present),
    inLine: lwCount(answer.in_line),
    at: now,
    next: now + pace * 1000,
  };
}

const tooSoonMs = ({ at }: SavedPlace): number => Math.max(0, LW_MIN_MS - msSince(at));

/**
 * Does nothing while an ask is under way; its answer plans the next one through keepPlace.
 */
export function lwSchedule(): void {
  const place = lwGet();
  if (!place || poller.asking()) return;
  // Somebody who is looking at their place sees it move.
  const paceMs = inSight('patreon') ? 0 : place.next - place.at - msSince(place.at);
  const downMs = hbDown() ? hbEvery('down', Math.random()) : 0;
  // The longest of the waits wins. With a pace of 600 s and the last ask 200 s ago, the next comes
  // in 400 s; with the page in sight it comes at once, unless an outage or a hold delays it.
  poller.later(Math.max(tooSoonMs(place), paceMs, downMs, hbHold()), () => lwPoll('timer'));
}

function keepPlace(place: SavedPlace): void {
  // Saved first, because lwSchedule reads the place back from the settings.
  lwSave(place);
  lwSchedule();
  drawLinkRows();
}

export function lwEnter(token: string, answer: Fields): void {
  const place = placeFrom(token, answer, Date.now());
  // An ask about an earlier place would keep the next one from being planned.
  poller.stop();
  // How the last place ended is no news any more.
  dropKeyNews();
  keepPlace(place);
  log.info('link', 'on the waitlist', { position: place.position });
  // Comes after the place is saved, since holding one is among the reasons for which the heartbeat
  // runs.
  hbKick();
}

/**
 * Plans no further ask: without a saved place, lwSchedule and lwPoll both return at once.
 */
function lwEnd(why: string): void {
  door.cfg.update({ linkWait: null });
  log.info('link', 'waitlist place ended', { why });
  patNewsSet('Your waitlist place has ended. Link Patreon again to rejoin.');
}

function takeAnswer(reply: Reply, place: SavedPlace, why: string): void {
  const { status, body, json, how } = reply;
  // Moves only the next ask; position and counts stay as last known.
  const lwDefer = (ms: number) => keepPlace({ ...place, next: Date.now() + ms });
  const meaning = polled(reply);
  // linkStore also removes the saved place, so nothing more is asked for it.
  if (meaning === 'ready') linkStore(String(body.key), String(body.tier ?? ''), 'waitlist');
  else if (meaning === 'waitlisted') keepPlace(placeFrom(place.token, body, Date.now(), place.position));
  else if (meaning === 'working') lwDefer(LW_MIN_MS);
  else if (meaning === 'expired') lwEnd('unknown');
  else if (meaning === 'no-membership' || meaning === 'delivered') lwEnd(meaning);
  else {
    if (meaning === 'too fast') log.warn('link', 'waitlist check too fast, backing off');
    else log.info('link', 'waitlist check had a hiccup, trying again later', { status, json, how, why });
    // Gives 120 to just under 180 s. An answer that is not understood never costs the player their
    // place.
    lwDefer(LW_ERR_MS + Math.floor(Math.random() * ERR_JITTER_MS));
  }
}

export async function lwPoll(why: 'start' | 'screen' | 'timer'): Promise<void> {
  const asked = lwGet();
  if (!asked || poller.asking()) return;
  // Asked too soon, it plans the ask instead: 20 s after the last one, the next can come in 40 s
  // at the earliest.
  if (tooSoonMs(asked) > 0) return lwSchedule();
  poller.stop();
  // Stamped first, so that a restart does not ask again at once.
  lwSave({ ...asked, at: Date.now() });
  const reply = await poller.ask(pollPath(asked.token));
  // Read again, because the place may have been given up or replaced during the wait. An answer
  // for another token is dropped.
  const place = lwGet();
  if (reply && place?.token === asked.token) takeAnswer(reply, place, why);
}
