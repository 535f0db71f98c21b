import { door } from '../core/door';
import { publish } from '../core/services';

/** Puts the screens together, the same in both hosts. */
export function installScreens(): void {
  publish('HalcyraHost', door);
}
