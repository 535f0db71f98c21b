import { port } from '../../core/port';

export const heartbeat = port('the heartbeat', 'game', {
  /** Asks the service heartbeat to look soon. */
  hbKick(): void {},
});
