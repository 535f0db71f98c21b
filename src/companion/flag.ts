import { publish } from '../core/services';

// The host is decided once, when core/host-env loads, so the phone app's entry imports this first.
publish('HalcyraRemote', true);
