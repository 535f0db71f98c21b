/** The one judgement of the saved key. `kd` is "key dead". It lives in memory: each start judges again. */
import { msSince } from '../../../core/basics/numbers';
import { log } from '../../../core/log';
import { accountHost, gameReport, keyKeeper, patLinked } from '../host';
import { type Answer, cut, type Fields, isFilled, linkPlain } from '../rules/answers';
import { isReason, type KeyInfo, keyReasonInfo } from '../rules/reasons';
import { type Finding, judge, kdTime } from '../rules/verdict';
import { drawLinkRows } from './redraw';
import { accessOff, strikesNow, strikesRefresh } from './strikes';

const MESSAGE_MAX = 200;
const REASON_MAX = 24;
/** Saved keys are still on their way back until then. */
const MISSING_AFTER_MS = 15_000;

const NOT_DEAD = {
  keyDead: false,
  kdReason: '',
  /** The service's own words. They replace ours only with `kdMsgOwn`, for a reason that we have no words for. */
  kdMsg: '',
  kdMsgOwn: false,
  kdFirstAt: 0,
};

const state = {
  ...NOT_DEAD,
  /** This host has judged the key since the account page last opened. */
  kdSet: false,
  /** When a key that was replaced elsewhere stops working. */
  kdUntil: 0,
};

const bootAt = Date.now();

export const keyState: Readonly<typeof state> = state;

export function keyStartsOver(): void {
  Object.assign(state, NOT_DEAD, { kdSet: false, kdUntil: 0 });
  drawLinkRows();
}

/** The next answer decides again. */
export function doubtKey(): void {
  state.kdSet = false;
}

function die(reason: string): void {
  Object.assign(state, { keyDead: true, kdSet: true, kdReason: reason });
  drawLinkRows();
  keyKeeper.relinkTry();
}

export function kdMark(given: string, message: unknown): void {
  const { reason } = keyReasonInfo(given);
  if (!state.keyDead) {
    log.warn('link', 'the saved key stopped working', { reason: cut(given, REASON_MAX) });
    keyKeeper.noteDeath(reason);
  }
  state.kdMsg = cut(message, MESSAGE_MAX);
  state.kdMsgOwn = !isReason(given) && linkPlain(message) !== '';
  die(reason);
}

const saysWhy = (reason: unknown): reason is string => isFilled(reason) && reason !== 'unknown';

const FINDINGS: Record<Finding, (body: Fields) => void> = {
  'turned off'({ message }) {
    kdMark('blocked', message);
    keyKeeper.askWhyTurnedOff();
  },
  'refused once'({ reason }) {
    state.kdFirstAt = Date.now();
    keyKeeper.recheckLater();
    log.info(
      'link',
      'the server refused the saved key once; asking again in a few minutes before calling it dead',
      {
        reason: cut(reason, REASON_MAX),
      },
    );
  },
  'refused twice'({ reason, message }) {
    if (saysWhy(reason)) return kdMark(reason, message);
    log.warn('link', 'the saved key was refused by the server', { twice: true });
    keyKeeper.noteDeath('unknown');
    die('unknown');
  },
  // A key that was only turned off may have ended since.
  'still dead'({ reason, message }) {
    // The rejoin's answer told more than that the seat was freed.
    const isOld = reason === 'seat_freed' && keyKeeper.rejoin().rlDone;
    if (saysWhy(reason) && !isOld) kdMark(reason, message);
    else die(state.kdReason === 'blocked' ? 'unknown' : state.kdReason || 'unknown');
  },
  works({ replaced_until: until }) {
    // It was turned off, so what is known of the strikes is out of date.
    if (state.keyDead && accessOff()) void strikesRefresh();
    Object.assign(state, NOT_DEAD, { kdSet: true }, until !== undefined && { kdUntil: kdTime(until) });
    drawLinkRows();
  },
  'nothing new'() {},
};

/** Judging an answer twice changes no more than judging it once. */
const kdFrom = (answer: Answer): void => FINDINGS[judge(state, answer, Date.now())](answer.body);

/** Asks and judges the answer, unless another key has been saved meanwhile or nobody wants it any more. */
export async function kdTake<A extends Answer>(ask: () => Promise<A>, wanted = () => true): Promise<A> {
  const sameKey = keyKeeper.sameKey();
  const answer = await ask();
  if (sameKey() && wanted()) kdFrom(answer);
  return answer;
}

/** When a key that was replaced elsewhere, and still works, stops doing so; 0 for any other. */
export const keyEndsAt = (): number => (!state.keyDead && state.kdUntil > Date.now() ? state.kdUntil : 0);

/** Whether the key is shown as dead. Until the phone has judged for itself, it takes the game's word. */
export const kdView = (): boolean =>
  patLinked() && (state.kdSet ? state.keyDead : (gameReport.read()?.keyDead ?? state.keyDead));

/** Only the strikes tell why a key is turned off; until they are known, the words claim nothing. */
function shownReason(): string {
  const reason = state.kdReason || (gameReport.read()?.keyReason ?? '');
  const strikes = reason === 'blocked' && strikesNow();
  if (!strikes) return reason;
  return strikes.off ? 'access_off' : 'membership_paused';
}

export function keyInfo(): KeyInfo {
  const info = keyReasonInfo(shownReason());
  return state.kdMsgOwn ? { ...info, text: state.kdMsg } : info;
}

/** A tier is saved, but the key that came with it is gone. */
export const keyMissing = (): boolean =>
  !accountHost.keySet() &&
  !accountHost.place() &&
  accountHost.tier() !== '' &&
  msSince(bootAt) > MISSING_AFTER_MS;
