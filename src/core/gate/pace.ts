import { log } from '../log';
import { steadyNow } from './time';

export const GATE_MAX_RATE = 20;
const GATE_MIN_RATE = 4;
const GATE_BG_PER_SEC = 4;
const BG_RECHECK_MS = 100;
const RESEND_PAUSE_MS = 250;
const RECOVERY_STEP = 2;
const CALM_MS = 5000;
const WARNING_GAP_MS = 5000;

/** The game does not publish its limit, so the rate halves when it refuses and creeps back while it is calm. */
const pace = {
  rate: GATE_MAX_RATE,
  nextAt: 0,
  nextBackgroundAt: 0,
  frontUntil: 0,
  calmSince: 0,
  warnedAt: 0,
};

export const currentRate = (): number => Math.round(pace.rate);

/** For `ms` the player waits on the game: everything else goes ahead, and background work stands still. */
export function front(ms: number): void {
  pace.frontUntil = ms > 0 ? Math.max(pace.frontUntil, steadyNow() + ms) : 0;
}

export const frontOn = (): boolean => steadyNow() < pace.frontUntil;

/** Takes the next turn to send and answers 0, or answers how many ms to wait for it. */
export function takeTurn(background: boolean): number {
  const now = steadyNow();
  if (now < pace.nextAt) return pace.nextAt - now;
  if (background) {
    if (frontOn() || now < pace.nextBackgroundAt) return Math.max(BG_RECHECK_MS, pace.nextBackgroundAt - now);
    pace.nextBackgroundAt = now + 1000 / GATE_BG_PER_SEC;
  }
  pace.nextAt = now + 1000 / pace.rate;
  return 0;
}

export function slower(command: string, tries: number, queued: number): void {
  const now = steadyNow();
  pace.rate = Math.max(GATE_MIN_RATE, pace.rate / 2);
  pace.calmSince = now;
  pace.nextAt = Math.max(pace.nextAt, now + RESEND_PAUSE_MS * tries);
  if (now - pace.warnedAt < WARNING_GAP_MS) return;
  pace.warnedAt = now;
  const words = `the game said too many commands; slowing to ${currentRate()} a second and resending`;
  log.warn('gate', words, { command, queued });
}

export function calmer(): void {
  if (pace.rate >= GATE_MAX_RATE || steadyNow() - pace.calmSince <= CALM_MS) return;
  pace.rate = Math.min(GATE_MAX_RATE, pace.rate + RECOVERY_STEP);
  pace.calmSince = steadyNow();
}
