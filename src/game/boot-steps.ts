import type { BootBrain } from '../core/brain/mod/boot';
import { services } from '../core/services';

export type BootKind = 'save' | 'keys' | 'nimblaai' | 'zoi' | 'contacts' | 'chats' | 'lua';

/** The start-up cover may never stop the hub: a registry that is missing or throws gives no answer. */
export function askBoot<T>(question: (registry: BootBrain) => T): T | undefined {
  try {
    return services.HalcyraBoot && question(services.HalcyraBoot);
  } catch {
    return undefined;
  }
}

/** Writes a row of the cover. `words` is the row's line when it begins, and its note when it ends. */
export function bootStep(member: 'begin' | 'done' | 'skipped' | 'kept', kind: BootKind, words = ''): void {
  askBoot((registry) => registry[member](kind, words));
}

export const bootGoing = (kind: BootKind): boolean => askBoot((registry) => registry.going(kind)) === true;

export const bootHas = (kind: BootKind): boolean =>
  askBoot((registry) => registry.steps().some((step) => step.kind === kind)) === true;

const caps = new Map<BootKind, ReturnType<typeof setTimeout>>();

/** Writes the row off after `ms` if it is still going. Its own work goes on. */
export function bootCap(
  kind: BootKind,
  ms: number,
  note: string,
  state: 'skipped' | 'kept' = 'skipped',
): void {
  // A cap left from before a save load would write off the new row early.
  clearTimeout(caps.get(kind));
  caps.set(
    kind,
    setTimeout(() => bootGoing(kind) && bootStep(state, kind, note), ms),
  );
}
