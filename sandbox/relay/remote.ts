import { type Remote, remoteLevers } from '../ai/remote';
import { RELAY_PATH } from './frames';
import type { Relay } from './relay';

export type RelayLevers = Remote<Relay['levers']>;

/** The levers of the relay at `origin`, for the game's page and for tests alike. */
export const relayLevers = (origin: string): RelayLevers => remoteLevers(origin + RELAY_PATH);
