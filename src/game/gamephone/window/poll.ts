import { msSince } from '../../../core/basics/numbers';
import { errorText } from '../../../core/basics/text';
import { log } from '../../../core/log';
import { tracking } from '../state';
import { pollDelay } from './look-rules';

const STUCK_MS = 10_000;

const loop = {
  /** Null where nothing is polled. */
  look: null as (() => Promise<void>) | null,
  timer: undefined as ReturnType<typeof setTimeout> | undefined,
  looking: false,
  /** A look was asked for during this one. */
  kicked: false,
  startedAt: 0,
};

async function pollGame(): Promise<void> {
  if (!loop.look) return;
  clearTimeout(loop.timer);
  Object.assign(loop, { looking: true, kicked: false, startedAt: Date.now() });
  try {
    await loop.look();
  } catch (error) {
    log.warn('phone', 'a look at the game phone failed', { error: errorText(error) });
  }
  loop.looking = false;
  if (loop.kicked) void pollGame();
  else schedulePoll();
}

/** The next look now, or right after the one under way. */
export function kickPoll(): void {
  if (loop.looking) loop.kicked = true;
  else void pollGame();
}

/** Times the next look anew, by what is going on now. */
export function schedulePoll(): void {
  clearTimeout(loop.timer);
  loop.timer = setTimeout(kickPoll, pollDelay(tracking()));
}

/** Looks at once; from then on each look schedules the next. */
export function startPolling(look: () => Promise<void>): void {
  loop.look = look;
  kickPoll();
}

/** A look whose answer was lost on the way never ends, and would end the loop with it. */
export function watchPoll(): void {
  const quiet = msSince(loop.startedAt);
  if (quiet < STUCK_MS) return;
  log.warn('phone', 'the phone check had stopped; starting it again', { quiet_s: Math.round(quiet / 1000) });
  Object.assign(loop, { looking: false, kicked: false, startedAt: Date.now() });
  schedulePoll();
}
