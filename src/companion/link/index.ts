import { errorText } from '../../core/basics/text';
import { publish, services } from '../../core/services';
import { onAppEvent } from '../native';
import { builtRelay, relayConfig } from './config';
import { createLink } from './machine';

const BEAT_MS = 20_000;

declare module '../../core/services' {
  interface Services {
    HalcyraLink: typeof link;
    /** The keep-alive service has been asked to run, so the link is watched in the background too. */
    HalcyraKeepOn: boolean;
  }
}

/** The phone app's one way to the game. Listeners may be added before it starts. */
export const link = createLink();

/** The request failed because the game is not there, and not because it refused or took too long. */
export const gameWasAway = (failure: unknown): boolean => /^(game_)?offline$/.test(errorText(failure));

/** Last of all, so that everything that listens hears the first report. */
export function startLink(): void {
  const resumeIfSeen = () => document.hidden || link.resume();
  publish('HalcyraRelayConfig', builtRelay());
  publish('HalcyraLink', link);
  link.start(relayConfig());
  document.addEventListener('visibilitychange', resumeIfSeen);
  addEventListener('focus', resumeIfSeen);
  addEventListener('online', link.resume);
  onAppEvent('resume', link.resume);
  setInterval(() => (!document.hidden || services.HalcyraKeepOn) && link.beat(), BEAT_MS);
}
