import { guarded } from './async';
import { IN_GAME, REMOTE } from './host-env';

const SECOND = 1000;

/** "game" is every host but the phone app, so a plain browser too. */
const RUNS_HERE = { game: !REMOTE, 'real game': IN_GAME && !REMOTE, both: true };

interface Timer {
  /** The first run, in ms after the start; one period when not given. */
  first?: number;
  /** The period in ms; a timer without one runs once. */
  every?: number;
  host: keyof typeof RUNS_HERE;
}

/** What runs when nobody touches anything. Each room hands in its own work with `onTimer`. */
const TIMERS = {
  'call and text autonomy': { every: 60 * SECOND, host: 'game' },
  'heard moves': { every: 8 * SECOND, host: 'game' },
  'live calendar': { every: 3 * SECOND, host: 'game' },
  plans: { every: 3 * SECOND, host: 'game' },
  'service status page': { first: 10 * SECOND, every: 300 * SECOND, host: 'game' },
  'service check': { first: 8 * SECOND, every: 90 * SECOND, host: 'game' },
  'first portraits': { first: 6 * SECOND, host: 'game' },
  'photo picker clean-up': { first: 25 * SECOND, host: 'game' },
  portraits: { every: 60 * SECOND, host: 'game' },
  'ready signal': { every: SECOND, host: 'game' },
  // The first look only: each look schedules the next.
  'game phone poll': { first: 0, host: 'game' },
  'game phone watchdog': { every: 5 * SECOND, host: 'game' },
  'game watch': { every: SECOND, host: 'real game' },
  'unread badge': { every: SECOND, host: 'both' },
  'smartphone menu': { every: SECOND, host: 'real game' },
  'way in without the game': { first: 8 * SECOND, every: 30 * SECOND, host: 'real game' },
  'car check': { every: 3 * SECOND, host: 'real game' },
  'blocking screens': { first: 4 * SECOND, every: SECOND, host: 'both' },
  'game clock': { every: 15 * SECOND, host: 'game' },
  contacts: { every: 6 * SECOND, host: 'game' },
  'limits countdown': { every: 30 * SECOND, host: 'game' },
  'message limit banner': { every: 30 * SECOND, host: 'game' },
  'world read': { first: 5 * SECOND, host: 'game' },
  'game clock under the lock': { every: SECOND, host: 'game' },
  'possession check': { every: 400, host: 'game' },
  'check back': { every: 30 * SECOND, host: 'game' },
  'resend what was left on sent': { first: 5 * SECOND, host: 'game' },
  // Not in the start's own turn: the phone app's settings load behind the screens.
  theme: { first: 1, host: 'both' },
  'theme, with the settings read': { first: 1500, host: 'both' },
  'set-up fade': { first: 0, every: SECOND, host: 'both' },
  'lock clock': { every: SECOND, host: 'both' },
  'start-up cover': { every: SECOND, host: 'game' },
  'wallpaper geometry': { first: 1500, host: 'both' },
} satisfies Record<string, Timer>;

type TimerName = keyof typeof TIMERS;

const jobs = new Map<TimerName, { work: () => unknown; when: () => unknown }>();

/** Gives a row of the table its work, and the condition that is asked before each run. */
export function onTimer(name: TimerName, work: () => unknown, when: () => unknown = () => true): void {
  jobs.set(name, { work, when });
}

function start(name: TimerName, { first, every, host }: Timer): void {
  const job = jobs.get(name);
  if (!job || !RUNS_HERE[host]) return;
  const tick = () => guarded('timer', name, () => job.when() && job.work());
  const begin = () => {
    if (every) setInterval(tick, every);
    tick();
  };
  if (first === 0) begin();
  else setTimeout(begin, first ?? every);
}

/** Starts every row that has work in this host, in the table's order. */
export function startTimers(): void {
  for (const [name, timer] of Object.entries(TIMERS)) start(name as TimerName, timer);
}
