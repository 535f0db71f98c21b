/** Developer mode is a switch of this device, behind seven taps on the Version row. */
import { nav } from '../../chrome/nav';
import { $, setHidden, setNote } from '../../core/basics/dom';
import { msSince } from '../../core/basics/numbers';
import { devOn } from '../../core/build';
import { device } from '../../core/host-env';
import { log } from '../../core/log';

const DEV_TAPS = 7;
const DEV_GAP_MS = 1500;
const HINT_FROM_TAP = 3;

/**
 * Kept in memory only, so a restart of the page begins the count anew.
 */
const taps = { count: 0, at: 0 };

export function drawDevMode(on: boolean): void {
  setHidden($('dev-tools'), !on);
  setHidden($('about-build-chev'), !on);
}

export function setDev(on: boolean, note: string): void {
  if (on) device.set('hc_dev', '1');
  else device.remove('hc_dev');
  drawDevMode(on);
  setNote('dev-tap-status', note);
}

export function tapVersion(): void {
  // The gap is measured from the tap before, not from the first one. A pause of 1500 ms or more
  // starts again at 1.
  taps.count = msSince(taps.at) < DEV_GAP_MS ? taps.count + 1 : 1;
  taps.at = Date.now();
  if (devOn()) return nav('dev');
  // Taps one and two say nothing, the third leaves 7 - 3 = 4 more, the sixth says "once more" and
  // the seventh turns the mode on.
  const left = DEV_TAPS - taps.count;
  if (left <= 0) {
    // Emptied so that, once the tools are hidden again, turning them on takes another full run of
    // taps.
    taps.count = 0;
    setDev(true, 'Developer tools are on. Tap Version to open them.');
    log.info('dev', 'developer tools turned on');
  } else if (taps.count >= HINT_FROM_TAP) {
    const more = left === 1 ? 'once more' : `${left} more times`;
    setNote('dev-tap-status', `Tap ${more} to show developer tools.`);
  }
}
