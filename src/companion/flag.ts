import type { Host } from '../core/host-env';

// The host is decided once, when core/host-env loads, so the phone app's entry imports this first. Anything that it
// imported itself would load that too early.
(globalThis as Host).HalcyraRemote = true;
