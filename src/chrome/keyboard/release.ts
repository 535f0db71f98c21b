import { log } from '../../core/log';
import { type ScreenName, sectionOf } from '../screens';
import { attempt, focusedBox, isField, isHiddenBox } from './boxes';
import { endChatFocus } from './focus';
import { inGameView, kbOn, sendKb } from './link';
import { forcedBox, stopTaking, takenBox } from './take';

/** At once, and again when a sheet has had the time to fade out. */
const SWEEPS_MS = [0, 250];

/** Lets the focused box go and gives the game its keyboard back. */
export function releaseField(): void {
  endChatFocus();
  stopTaking('let go');
  const focused = document.activeElement;
  if (isField(focused)) attempt(() => focused.blur());
  if (kbOn()) sendKb(false);
}

/** A box that is hidden or removed while it holds the focus never sends its "off". */
function boxSweep(): void {
  const [focused, taken] = [focusedBox(), takenBox()];
  if (focused && isHiddenBox(focused)) {
    log.info('kb', 'a box held the focus while hidden: let go');
    releaseField();
  } else if (taken && isHiddenBox(taken)) stopTaking('its box closed');
  else if (inGameView() && !focused && kbOn() && !forcedBox()) {
    log.info('kb', 'no box holds the focus but the game still had "on": told "off"');
    sendKb(false);
  }
}

/** After anything that can hide or remove a box. */
export function sweepSoon(): void {
  for (const ms of SWEEPS_MS) setTimeout(boxSweep, ms);
}

/** After a screen change, only a box of the new screen may keep the focus. */
export function boxGuard(screen: ScreenName): void {
  const focused = document.activeElement;
  if (isField(focused) && !sectionOf(screen)?.contains(focused)) releaseField();
  else boxSweep();
}
