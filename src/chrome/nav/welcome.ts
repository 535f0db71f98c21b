import { door } from '../../core/door';
import { device, PREVIEW } from '../../core/host-env';
import { view } from '../../core/view';
import { route } from '../screens';
import { tour } from '../tour';

const WELCOMED_KEY = 'hc_tour';
const SETTINGS_RETRY_MS = 1000;

let retryPending = false;

/** Storage that cannot be read counts as welcomed, or the tour would start at every visit. */
function welcomed(): boolean {
  try {
    return localStorage.getItem(WELCOMED_KEY) !== null;
  } catch {
    return true;
  }
}

function retrySoon(): void {
  if (retryPending) return;
  retryPending = true;
  setTimeout(() => {
    retryPending = false;
    maybeWelcome();
  }, SETTINGS_RETRY_MS);
}

/** Starts the guided tour the first time the hub opens on this device. A refusal waits for the next time. */
function maybeWelcome(): void {
  if (route.screen !== 'hub' || PREVIEW || view.coverShown) return;
  // After an update the settings, which say whether the tour was seen, can take 20 s to come back.
  if (!door.setUp.settingsRead()) retrySoon();
  else if (!welcomed() && tour.auto()) device.set(WELCOMED_KEY, '1');
}

export function welcomeAfter(ms: number): void {
  setTimeout(maybeWelcome, ms);
}
