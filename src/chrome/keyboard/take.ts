import { log } from '../../core/log';
import { focusBox, focusedBox, holdsFocus, isHiddenBox } from './boxes';
import { freshOn, handKeyboardTo, inGameView, kbOn, sendKb } from './link';

/** When each try is due, in ms from the start. */
const TAKE_AT = [0, 50, 150, 300, 600, 1000];
const FORCE_FROM_MS = 150;

interface Take {
  box: HTMLElement;
  reason: string;
  tries: number;
  startedAt: number;
  /** The focus would not land, so the game was told "on" anyway and we type for the box. */
  forced: boolean;
  timer?: ReturnType<typeof setTimeout>;
}

let taking: Take | null = null;

export const takenBox = (): HTMLElement | null => taking?.box ?? null;
export const isTaking = (box: HTMLElement | null): boolean => taking?.box === box;
export const forcedBox = (): HTMLElement | null => (taking?.forced ? taking.box : null);

function drop(): void {
  clearTimeout(taking?.timer);
  taking = null;
}

export function stopTaking(why: string): void {
  if (!taking) return;
  const { forced } = taking;
  drop();
  log.info('kb', `a box that came up stopped taking the keyboard: ${why}`);
  if (forced && kbOn() && !focusedBox()) sendKb(false);
}

function endIfTaken({ box, reason, tries, startedAt, forced }: Take): boolean {
  if (!holdsFocus(box) || !freshOn()) return false;
  drop();
  log.info('kb', 'a box that came up took the keyboard', {
    reason,
    tries,
    ms: Date.now() - startedAt,
    forced,
  });
  return true;
}

/** Otherwise the player's typing would set off the game's shortcuts. */
function force(job: Take): void {
  if (!job.forced) {
    const line =
      'a box that came up has not taken the page focus: the game is told "on" so keys come to Nimbla';
    log.info('kb', line, { reason: job.reason });
  }
  job.forced = true;
  sendKb(true);
}

function giveUp({ reason, forced }: Take): void {
  log.warn('kb', 'a box that came up never took the page focus', { reason, forced });
  if (!forced) drop();
}

function tryToTake(job: Take): void {
  if (isHiddenBox(job.box)) stopTaking('its box closed');
  if (taking !== job || endIfTaken(job)) return;
  const dueAt = TAKE_AT[job.tries++] ?? 0;
  handKeyboardTo(job.box);
  if (!holdsFocus(job.box) && dueAt >= FORCE_FROM_MS) force(job);

  const nextAt = TAKE_AT[job.tries];
  if (nextAt !== undefined) job.timer = setTimeout(() => taking === job && tryToTake(job), nextAt - dueAt);
  else if (!endIfTaken(job)) giveUp(job);
}

/** A box that has just come up takes the keyboard without being clicked. */
export function takeBox(box: HTMLElement, reason: string): void {
  if (!inGameView()) {
    focusBox(box);
    return;
  }
  drop();
  taking = { box, reason, tries: 0, startedAt: Date.now(), forced: false };
  tryToTake(taking);
}
