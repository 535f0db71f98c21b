/** The game's side of the relay. The phone's side is the product's own. */
import type { RelayFrame } from '../../src/companion/link/protocol/frames';
import type { Push } from '../../src/companion/link/protocol/snapshot';

export const RELAY_PATH = '/relay';

/** Where the sandbox at `origin` plays the maker's relay. */
export const relayAt = (origin: string): string => origin.replace(/^http/, 'ws') + RELAY_PATH;

export type GameFrame =
  | ({ t: 'hello'; role: 'game' } & ({ code: string } | { secret: string }))
  | { t: 'res'; id: unknown; result?: unknown; error?: string }
  | { t: 'push'; msg: Push }
  | { t: 'unpair' };

/** What the relay says to either end. */
export type Said =
  RelayFrame | { t: 'presence'; phone: boolean } | { t: 'req'; id: number; op: unknown; args: unknown };
