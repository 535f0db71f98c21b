/** An update of the mod can drop the app's data from a save. Once for each load, a backup of it is looked for. */
import { notify } from '../../chrome/notices/banner';
import { render } from '../../chrome/screens';
import { fresh, guarded, orElse, within } from '../../core/async';
import type { Backup, Offer } from '../../core/brain/mod/backups';
import {
  gameLoadSeq,
  host,
  IN_GAME,
  type SaveState,
  saveGame,
  saveRead,
  saveState,
} from '../../core/host-env';
import { ownerChange, type Swap, saveLoaded } from '../../core/lifecycle';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { view } from '../../core/view';
import { whenText } from '../../screens/data/backup-rules';
import { drawLastBackup } from '../../screens/data/backups';
import { bootCap, bootGoing, bootStep } from '../boot-steps';
import { RESTORE_LATE_TRIES, verdictOn } from './verdict';

const FIRST_LOOK_MS = 200;
const RETRY_MS = 3000;
const RESTART_MARK_MS = 10_000;
const CHATS_ROW_MS = 8000;

const look = {
  closed: false,
  tries: 0,
  /** Grows with each load that gets a look of its own. */
  generation: 0,
  restartAsked: false,
  /** The load that was seen last; null before any. */
  load: null as number | null,
  timer: undefined as ReturnType<typeof setTimeout> | undefined,
};

/** A row that its cap has written off stays so. */
function markRow(state: 'begin' | 'done' | 'skipped', words?: string): void {
  if (bootGoing('chats')) bootStep(state, 'chats', words);
}

function close(): void {
  look.closed = true;
  markRow('done');
}

/** In place of a look that is waiting, so that swaps and loads never start a second round. */
function lookIn(ms: number): void {
  clearTimeout(look.timer);
  look.timer = setTimeout(() => guarded('backup', 'the look for a backup', restoreOffer), ms);
}

const announce = (text: string) =>
  notify({ key: 'restore', app: 'backup', title: 'Nimbla', text, target: { app: 'backup' } });

const restoreSave = (backup: Backup) =>
  orElse(() => services.HalcyraBackup?.restoreSave?.(backup), { ok: false });

function showOutcome(restored: boolean): void {
  if (!restored) return void markRow('skipped', 'not restored');
  markRow('done', 'put back');
  render();
}

async function putBackAfterRestart(mark: Backup): Promise<void> {
  look.closed = true;
  const { ok, abandoned } = await restoreSave({ ...mark, loadSeq: gameLoadSeq() });
  if (ok) log.info('backup', 'the view restarted: everything put back as it was');
  else log.warn('backup', 'the view restarted: could not put it back');
  if (!abandoned) showOutcome(ok);
}

async function putBack(backup: Backup): Promise<void> {
  look.closed = true;
  markRow('begin', 'Bringing chats and memories back');
  const { ok, abandoned } = await restoreSave(backup);
  const { at, slot, label, fit } = backup;
  if (ok)
    log.info('backup', 'chats, memories and relationships came back from the backup', {
      at,
      slot,
      label,
      fit,
    });
  else log.warn('backup', 'automatic restore failed', { at, slot, label, fit });
  // The save that loaded meanwhile has a look of its own, and the cover's row is now that one's.
  if (abandoned) return;
  showOutcome(ok);
  if (!ok) return;
  void drawLastBackup();
  announce(`Your chats and memories were restored from the backup of ${whenText(at)}.`);
}

/** Earlier builds stored a plain true. */
function dateTheClearing(): void {
  if (saveState().hcPrivCleared !== true) return;
  saveState().hcPrivCleared = Date.now();
  saveGame();
}

async function follow(offer: Offer): Promise<void> {
  const verdict = verdictOn(offer, {
    fresh: services.HalcyraBackup?.fresh?.() === true,
    tries: look.tries,
    clearedAt: Number(saveState().hcPrivCleared) || 0,
  });
  if (verdict.next === 'put back') return putBack(verdict.backup);
  if (verdict.next === 'look again') {
    if (verdict.counts) look.tries++;
    return lookIn(RETRY_MS);
  }
  close();
  if (verdict.next === 'ask for a review')
    announce('A backup has chats missing from this save. Open Backups to review it.');
  if (verdict.next === 'cleared on request')
    log.info(
      'backup',
      "no automatic restore: the backup is from before the chats were cleared at the player's request",
    );
}

async function restoreOffer(): Promise<void> {
  const backups = services.HalcyraBackup;
  if (look.closed) return close();
  if (!backups?.offer || !host.wf?.state || !IN_GAME) return markRow('skipped', 'not yet');
  if (!saveRead()) {
    markRow('skipped', 'not restored');
    return lookIn(RETRY_MS);
  }
  // The first build's threads are chats too, but count as such only once they have been folded in.
  if (saveState().threads) return lookIn(RETRY_MS);
  look.load = gameLoadSeq();
  const sameLook = fresh(() => [look.generation, gameLoadSeq()]);
  if (!look.restartAsked) {
    look.restartAsked = true;
    const asked = orElse(() => backups.restartMark?.(), null);
    const mark = await within(RESTART_MARK_MS, asked, null);
    if (!sameLook()) return;
    if (mark) return putBackAfterRestart(mark);
  }
  dateTheClearing();
  const offer = await orElse(() => backups.offer?.({ late: look.tries >= RESTORE_LATE_TRIES }), null);
  if (sameLook() && !look.closed) await follow(offer);
}

/** A household switch and a restore keep the load's number, so they never start a look in the middle of play. */
function restoreOnLoad(state: SaveState): void {
  const due = look.load !== null && look.load !== gameLoadSeq();
  look.load = gameLoadSeq();
  if (!due || !IN_GAME) return;
  Object.assign(look, { closed: false, tries: 0, generation: look.generation + 1 });
  log.info('backup', 'another save loaded: looking again for chats to bring back', {
    save: state.hcSaveId || 'none',
  });
  lookIn(FIRST_LOOK_MS);
}

/** It gives no promise, which the swap would wait for. */
function lookAfterSwap({ isSwap }: Swap): void {
  if (IN_GAME && !look.closed && (!isSwap || view.coverReload)) {
    bootStep('begin', 'chats', 'Looking for chats to bring back');
    bootCap('chats', CHATS_ROW_MS, 'still looking');
  }
  lookIn(FIRST_LOOK_MS);
}

export function installRestore(): void {
  ownerChange.on('look for a backup', lookAfterSwap);
  saveLoaded.on('look for a backup', ({ state }) => restoreOnLoad(state));
}
