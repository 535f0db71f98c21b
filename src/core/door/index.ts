import { supply, want } from '../wiring';
import { brainGroups, brainHas } from './brain';
import { placeholders } from './placeholders';
import type { Door } from './types';

for (const group of Object.keys(placeholders)) want(`door: ${group}`, 'both');

/** The screens' way to their data, published as `HalcyraHost`. Groups are put in place late: never keep one. */
export const door: Door = {
  ...brainGroups,
  ...placeholders,
  session: {
    _fn: null,
    bind(handler) {
      door.session._fn = handler;
    },
    apply: (session) => door.session._fn?.(session ?? {}),
  },
  provide(group, members) {
    supply(`door: ${group}`);
    Object.assign(door, { [group]: members });
  },
  has: brainHas,
};

declare module '../services' {
  interface Services {
    HalcyraHost: Door;
  }
}
