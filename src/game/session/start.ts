/*
 * Connects the session to the game and makes the first reads behind the start-up cover.
 * `installSession` registers the handlers and timers, and has to run before `readGame`, whose
 * owner check works through the steps registered there. From then on, timers watch the game and
 * the clock, while the host's load handler passes its news on to `saveLoaded`.
 */
import { render } from '../../chrome/screens';
import { guarded } from '../../core/async';
import { dayLabel, refreshClock } from '../../core/clock';
import { call } from '../../core/command';
import { gameLoadSeq, host, IN_GAME } from '../../core/host-env';
import { gameBack, saveLoaded } from '../../core/lifecycle';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { clock } from '../../core/session';
import { onTimer } from '../../core/timers';
import { view } from '../../core/view';
import { bootCap, bootGoing, bootStep } from '../boot-steps';
import { openLiveFeed } from '../live-feed';
import { refreshContacts } from '../town/contacts';
import { watchGame } from './game-watch';
import { beginContactsRow, checkOwner, installOwner, withContactsRow } from './owner';
import { showSwaps } from './swap';

const SAVE_ROW_MS = 2500;
const ZOI_ROW_MS = 8000;

function chainSaveLoaded(): void {
  const earlier = host._onStateLoaded;
  let load = gameLoadSeq();
  host._onStateLoaded = (state) => {
    guarded('state', 'the earlier save-loaded handler', () => earlier?.(state));
    // The handler can also run without a new load. If the number goes from 3 to 4, the first call
    // is real; another call at 4 is not.
    const real = gameLoadSeq() !== load;
    load = gameLoadSeq();
    saveLoaded.run({ state, real });
  };
}

async function logGame(): Promise<void> {
  log.info('start', 'game', await call('system.get_info'));
  const paths = await call('system.get_paths');
  if (!paths) return;
  const { saved_dir, log_file, build_configuration: build } = paths;
  log.info('start', 'paths', { saved_dir, log_file, build });
}

export function installSession(): void {
  if (IN_GAME) document.documentElement.classList.add('in-game');
  // A function, so that the current clock is read at the time of asking, and null as long as the
  // hour is unknown.
  services.HalcyraMemory?.setClock?.(() => (clock.hour === null ? null : clock));
  log.setClock(dayLabel);
  openLiveFeed();
  installOwner();
  showSwaps();
  saveLoaded.on('redraw', render);
  chainSaveLoaded();
  onTimer('game watch', watchGame);
  gameBack.on('read the clock', () => refreshClock(true));
  onTimer('game clock', () => refreshClock());
  onTimer(
    'game clock under the lock',
    () => refreshClock(),
    () => view.lockShown,
  );
}

async function readWhoIsPlayed(): Promise<void> {
  bootStep('begin', 'zoi', 'Reading who you play');
  bootCap('zoi', ZOI_ROW_MS, 'not read');
  // A check that set an owner has read the contacts itself.
  if (await checkOwner()) return;
  beginContactsRow();
  // A check that found the owner unchanged has already ended this row as done.
  if (bootGoing('zoi')) bootStep('skipped', 'zoi', 'no one yet');
  await withContactsRow(refreshContacts);
}

/** The first reads of the game. `whenRead` follows however they end: a failed read still lets the player in. */
export function readGame(whenRead: () => void): void {
  if (IN_GAME) {
    // Before a save that carries them loads.
    services.HalcyraActions?.keepOldRows?.();
    void logGame();
  }
  // Not awaited: `whenRead` depends on the owner and the contacts, not on the clock.
  void refreshClock(true);
  if (IN_GAME && host.inzoi?.saveState) {
    bootStep('begin', 'save', 'Reading your save');
    bootCap('save', SAVE_ROW_MS, 'not yet');
  }
  readWhoIsPlayed().then(whenRead, whenRead);
}
