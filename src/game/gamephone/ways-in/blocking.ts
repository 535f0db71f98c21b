import { releaseField } from '../../../chrome/keyboard';
import { hideBanner } from '../../../chrome/notices/banner';
import { motion } from '../../../chrome/tween';
import { isNoAnswer, isRefusal, unwrap } from '../../../core/answer';
import { $ } from '../../../core/basics/dom';
import { msSince } from '../../../core/basics/numbers';
import { brief, isRecord } from '../../../core/basics/text';
import { call, cli } from '../../../core/command';
import type { BlockingReport } from '../../../core/commands/ui';
import { codeOf } from '../../../core/gate/rules';
import { IN_GAME } from '../../../core/host-env';
import { log } from '../../../core/log';
import { view } from '../../../core/view';
import { setStyles } from '../view/draw';
import { layout } from '../view/place';
import {
  type Blocker,
  blockerName,
  heldByUnseenBox,
  hidesApp,
  nextBlocker,
  screenKind,
} from '../window/blocking-rules';

const BLOCK_FADE_MS = 200;
const HELD_MS = 20_000;
const MOST_FAILED_LOOKS = 3;
/** An answer that was lost on its way does not show that the game lacks the command. */
const LOST_CODES: unknown[] = ['NO_ANSWER', 'SESSION_CHANGED'];

const check = {
  blocker: null as Blocker | null,
  /** The last decision. `view.gameBlocked` follows it at the end of the fade. */
  hiding: false,
  failedLooks: 0,
  off: false,
};
const held = { since: null as number | null, told: false };
/** What the log has been told, so that it hears of changes only. */
const said = { activity: '', answer: '', stillHidden: false, stayedUpFor: new Set<string>() };
const fade = motion();

/** The app is hidden for one of the game's own screens, or is about to be. */
export const steppingAside = (): boolean => check.hiding || view.gameBlocked;

/** Asked past the command wrapper: a game without this command would fill the log with warnings. */
export async function blockLook(): Promise<BlockingReport | 'lost' | null> {
  try {
    const raw = await cli('ui.get_blocking');
    if (isNoAnswer(raw)) return null;
    const reports = [raw, unwrap(raw)].filter(isRecord);
    return reports.find((report) => 'blocked' in report && !isRefusal(report)) ?? null;
  } catch (failure) {
    return LOST_CODES.includes(codeOf(failure)) ? 'lost' : null;
  }
}

/** The player is told; the app never unpauses the game itself. */
function heldLook(report: BlockingReport | null, now: number): void {
  if (!heldByUnseenBox(report)) {
    Object.assign(held, { since: null, told: false });
    return;
  }
  held.since ??= now;
  if (held.told || msSince(held.since, now) < HELD_MS) return;
  held.told = true;
  log.warn('blocker', 'the game is held by an event box that is not on screen', {
    popup_count: report?.popup_count,
  });
  void call('toast.show', {
    message: 'The game is stuck waiting on an event box. Loading your save frees it',
  });
}

function noteStayingUp(kind: string, report: BlockingReport | null): void {
  const name = blockerName(report);
  const key = `${kind}|${name}`;
  if (said.stayedUpFor.has(key)) return;
  said.stayedUpFor.add(key);
  log.info('blocker', 'game is blocking with something Nimbla stays up for', {
    kind,
    detail: report?.primary_detail,
    name,
  });
}

/** Whether to hide. A failed look names no kind, and so always brings the app back. */
function blockWant(report: BlockingReport | null, now: number): boolean {
  heldLook(report, now);
  const kind = screenKind(report);
  if (kind && !hidesApp(kind)) noteStayingUp(kind, report);
  const before = check.blocker;
  check.blocker = nextBlocker(before, kind, now);
  if (!check.blocker) return false;
  if (kind !== before?.kind) log.info('blocker', `the game is showing ${kind}; Nimbla steps aside`);
  else if (check.blocker.gaveUp && !before.gaveUp) {
    log.warn('blocker', `still ${kind} after 3 minutes; Nimbla comes back`);
  }
  return !check.blocker.gaveUp;
}

function setOpacity(opacity: number): void {
  setStyles($('app-root'), { opacity: opacity === 1 ? '' : String(opacity) });
}

function stepAside(): void {
  hideBanner(true);
  // What is typed now is for the game's own box, and Enter would send a half-written text.
  releaseField();
  fade.start(
    BLOCK_FADE_MS,
    (progress) => setOpacity(1 - progress),
    () => {
      view.gameBlocked = true;
      layout();
      log.info('blocker', 'Nimbla is hidden');
    },
  );
}

/** The panel stayed open all along, so it comes back on the screen it left. */
function comeBack(): void {
  fade.stop();
  if (!view.gameBlocked) {
    setOpacity(1);
    return;
  }
  view.gameBlocked = false;
  layout();
  fade.start(BLOCK_FADE_MS, setOpacity);
}

function blockApply(hide: boolean): void {
  if (hide === check.hiding) return;
  check.hiding = hide;
  log.info('blocker', hide ? 'hiding Nimbla' : 'bringing Nimbla back', { hidden: view.gameBlocked });
  if (hide) stepAside();
  else comeBack();
}

function noteAnswer(report: BlockingReport | null): void {
  check.failedLooks = report ? 0 : check.failedLooks + 1;
  if (check.failedLooks >= MOST_FAILED_LOOKS && !view.gameBlocked && !check.off) {
    check.off = true;
    log.info('blocker', 'ui.get_blocking is not answering; Nimbla will not step aside for loading screens');
  }
  const answer = report ? brief(report, 400) : 'none';
  if (answer !== said.answer) log.info('blocker', 'the game says', answer);
  said.answer = answer;
}

/** Looks that failed while the game answered nothing at all do not show that it lacks this command. */
export function resumeBlockCheck(): void {
  Object.assign(check, { failedLooks: 0, off: false });
}

function activity(): string {
  if (!IN_GAME) return 'no game';
  // A late answer can still hide the app after the check has stopped, and only a look brings it back.
  if (view.gameBlocked) return 'looking';
  if (check.off) return 'switched off';
  return view.panelOpen ? 'looking' : 'Nimbla is closed';
}

/** Steps aside for loading screens, message boxes and the game's menus. It waits for no earlier look. */
export async function blockTick(): Promise<void> {
  const doing = activity();
  if (doing !== said.activity) log.debug('blocker', `the check is ${doing}`);
  said.activity = doing;
  if (doing !== 'looking') return;
  if (view.gameBlocked && !said.stillHidden) log.info('blocker', 'still hidden: the check is running');
  said.stillHidden ||= view.gameBlocked;
  const look = await blockLook();
  const report = look === 'lost' ? null : look;
  if (look !== 'lost') noteAnswer(report);
  blockApply(blockWant(report, Date.now()));
}
