import { guarded } from './async';
import { EDITION } from './build';
import { IN_GAME } from './host-env';
import { type HostName, type Hosts, supply, want } from './wiring';

const SECOND = 1000;

interface Timer {
  /** The first run, in ms after the start; one period when not given. */
  first?: number;
  /** The period in ms; a timer without one runs once. */
  every?: number;
  /** "game" is the game's page wherever it is opened, "real game" and "developer" only with a game around it. */
  host: Hosts | 'real game';
  /** Only that edition has it. */
  edition?: 'full' | 'qb';
}

/** What runs when nobody touches anything. Each module registers its own work with `onTimer`. */
const TIMERS = {
  'Ruza ring': { every: 60 * SECOND, host: 'game' },
  'Ruza text first': { every: 60 * SECOND, host: 'game' },
  'waiting good words': { every: 60 * SECOND, host: 'game' },
  'heard moves': { every: 8 * SECOND, host: 'game' },
  'live calendar': { every: 3 * SECOND, host: 'game' },
  'news actions': { every: 10 * SECOND, host: 'game' },
  snooping: { every: 10 * SECOND, host: 'game' },
  deeds: { every: 30 * SECOND, host: 'game' },
  gossip: { every: 30 * SECOND, host: 'game' },
  'news catch-up': { every: 10 * SECOND, host: 'game' },
  truth: { every: 15 * SECOND, host: 'game' },
  plans: { every: 3 * SECOND, host: 'game' },
  'service status page': { first: 10 * SECOND, every: 300 * SECOND, host: 'game' },
  'service check': { first: 8 * SECOND, every: 90 * SECOND, host: 'game' },
  'first warm-up': { first: 3 * SECOND, host: 'game' },
  'first portraits': { first: 6 * SECOND, host: 'game' },
  'photo picker clean-up': { first: 25 * SECOND, host: 'game' },
  portraits: { every: 60 * SECOND, host: 'game' },
  'ready signal': { every: SECOND, host: 'game' },
  // The first look only: each look schedules the next.
  'game phone poll': { first: 0, host: 'game' },
  'game phone watchdog': { every: 5 * SECOND, host: 'game' },
  'game watch': { every: SECOND, host: 'real game' },
  'unread badge': { every: SECOND, host: 'game' },
  'smartphone menu': { every: SECOND, host: 'real game' },
  'way in without the game': { first: 8 * SECOND, every: 30 * SECOND, host: 'real game' },
  'car check': { every: 3 * SECOND, host: 'real game' },
  'blocking screens': { first: 4 * SECOND, every: SECOND, host: 'game' },
  'game clock': { every: 15 * SECOND, host: 'game' },
  contacts: { every: 6 * SECOND, host: 'game' },
  'first heartbeat': { first: 5 * SECOND, host: 'game' },
  'start-up key check': { first: 0, host: 'game', edition: 'full' },
  'first waitlist ask': { first: 3 * SECOND, host: 'game', edition: 'full' },
  'missing key note': { first: 16 * SECOND, host: 'game', edition: 'full' },
  'key watch': { first: 30 * SECOND, every: 600 * SECOND, host: 'game', edition: 'full' },
  'owed clear': { every: 10 * SECOND, host: 'game', edition: 'full' },
  'missing key banner': { every: 3 * SECOND, host: 'game', edition: 'qb' },
  'limits countdown': { every: 30 * SECOND, host: 'game', edition: 'full' },
  'message limit banner': { every: 30 * SECOND, host: 'game' },
  'Lua probe': { first: 12 * SECOND, host: 'game' },
  'world read': { first: 5 * SECOND, host: 'game' },
  'game clock under the lock': { every: SECOND, host: 'game' },
  'possession check': { every: 400, host: 'game' },
  'check back': { every: 30 * SECOND, host: 'game' },
  'resend what was left on sent': { first: 5 * SECOND, every: SECOND, host: 'game' },
  // Not in the start's own turn: the phone app's settings load behind the screens.
  theme: { first: 1, host: 'both' },
  'theme, with the settings read': { first: 1500, host: 'both' },
  'set-up fade': { first: 0, every: SECOND, host: 'both' },
  'word list': { first: 1500, host: 'both' },
  'spell check': { every: 250, host: 'both' },
  'lock clock': { every: SECOND, host: 'both' },
  'start-up cover': { every: SECOND, host: 'game' },
  'test bench': { every: 6 * SECOND, host: 'developer' },
  'command line': { every: 1500, host: 'developer' },
  'first maintenance check': { first: 4 * SECOND, host: 'phone' },
  'maintenance check': { every: 300 * SECOND, host: 'phone' },
  'unlinked fade': { every: SECOND, host: 'phone' },
  'wallpaper geometry': { first: 1500, host: 'phone' },
} satisfies Record<string, Timer>;

type TimerName = keyof typeof TIMERS;

for (const [name, { host, edition = EDITION }] of Object.entries<Timer>(TIMERS))
  if (edition === EDITION) want(`timer: ${name}`, host === 'real game' ? 'game' : host);

const jobs = new Map<TimerName, { work: () => unknown; when: () => unknown }>();

/** Gives a row of the table its work, and the condition that is asked before each run. */
export function onTimer(name: TimerName, work: () => unknown, when: () => unknown = () => true): void {
  supply(`timer: ${name}`);
  jobs.set(name, { work, when });
}

function start(name: TimerName, { first, every }: Timer): void {
  const job = jobs.get(name);
  if (!job) return;
  const tick = () => guarded('timer', name, () => job.when() && job.work());
  const begin = () => {
    if (every) setInterval(tick, every);
    tick();
  };
  if (first === 0) begin();
  else setTimeout(begin, first ?? every);
}

/** Starts every row that has work in this host, in the table's order. */
export function startTimers(here: HostName): void {
  const runsHere = ({ host }: Timer) =>
    host === 'real game' || host === 'developer'
      ? here === 'game' && IN_GAME
      : host === 'both' || host === here;
  for (const [name, timer] of Object.entries(TIMERS)) if (runsHere(timer)) start(name as TimerName, timer);
}
