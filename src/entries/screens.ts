import { installChrome } from '../chrome/install';
import { door } from '../core/door';
import { publish } from '../core/services';
import { installGamePhone } from '../gamephone/install';
import { installHub } from '../messages/screens/hub';

/** Puts the screens together, the same in both hosts. */
export function installScreens(): void {
  publish('HalcyraHost', door);
  installChrome();
  installGamePhone();
  installHub();
}
