import type { Host, SaveState } from '../../src/core/host-env';
import type { Services } from '../../src/core/services';
import { gamePage } from '../host/game-page';
import { findZoi, type World, type Zoi } from '../world/world';

/** The view's globals. The screens load after the brain, so look each one up when it is needed. */
export const globals = globalThis as Partial<Services> & Host;

/** The town of the loaded save. The brain reads it directly, so no read of its own can hang or be refused. */
export const town = (): World => gamePage().game.world;

export const zoiOf = (id: string | number): Zoi | undefined => findZoi(town(), id);

/** The mod's data in the loaded save: another object after each load. */
export const kept = (): SaveState => globals.wf?.state ?? {};

export function keep(): void {
  globals.wf?.save();
}
