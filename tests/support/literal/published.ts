import type { Host } from '../../../src/core/host-env';
import type { Services } from '../../../src/core/services';

type Globals = Services & Required<Host>;

/** The page's named globals, as whoever stands beside the product finds them. */
export const globals = globalThis as typeof globalThis & Globals;

/** Changes a global, now or as soon as somebody publishes it. */
export function whenPublished<Name extends keyof Globals>(
  name: Name,
  change: (found: Globals[Name]) => Globals[Name],
): void {
  const before = globals[name];
  let now: Globals[Name] | undefined;
  Object.defineProperty(globalThis, name, {
    configurable: true,
    enumerable: true,
    get: () => now,
    set(given) {
      now = given && given !== now ? change(given) : given;
    },
  });
  Object.assign(globalThis, { [name]: before });
}
